#pragma once

#include <optional>

#include "city/MapRecords.h"

// The player's city as the server answered last: `OfPlayer<PlayersCity>()`. Nothing is known before the first
// answers after a login.
struct PlayersCity {
  std::optional<MapUserData> mapUserData;
  std::optional<BankData> bankData;
  std::optional<ShipData> shipData;
  UpgradeBuildingResponse lastUpgradeBuildingResponse;  // the last that brought a chest, until it is opened
};
