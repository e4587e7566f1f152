#pragma once

#include <optional>

#include "net/Currencies.h"

// What opens in the city when the player comes there: `OfPlayer<CityPlans>()`. Set by whoever sends them, and
// emptied by the map.
struct CityPlans {
  std::optional<Options> option;  // BankCollection: the bank; RaidNeighbours: the ship, or its building site
};
