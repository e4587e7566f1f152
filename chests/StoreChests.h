#pragma once

#include "chests/ChestRecords.h"

// The chests on sale, as the server answered last: `OfPlayer<StoreChests>()`.
struct StoreChests {
  GACHA::StoreChestsConfig storeChestsConfig;
  bool isPurchasingChestInProgress = false;
};
