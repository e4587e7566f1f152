#pragma once

#include <optional>

#include "chests/ChestRecords.h"

// The chests on sale, as the server answered last: `OfPlayer<StoreChests>()`.
struct StoreChests {
  GACHA::StoreChestsConfig storeChestsConfig;
  // The one that was bought last. Another of its kind is cheaper right after it.
  std::optional<GACHA::PurchasableChestData> mCurrentPurchase;
  bool isPurchasingChestInProgress = false;
};
