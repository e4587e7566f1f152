#pragma once

#include <cstdint>
#include <string>

#include "base/Record.h"

// What is sold for money. The packs stand in the configuration; this one has no place there.
inline constexpr const char* kNoAdsProduct = "varnel.noads";

// Body of POST "/user/book_purchase": what the phone's shop has sold.
struct ShopPurchase {
  std::string productId;
  std::string purchaseToken;  // the shop's, by which the server knows that it was paid for
  RECORD(productId, purchaseToken)
};

// Answers it, also when it was booked before.
struct BookedPurchase {
  std::string productId;
  int64_t coins = 0, gems = 0, energies = 0;  // what it has brought
  int noAds = 0;                              // 1: and no more ads
  struct Balances {
    int64_t coins = 0, gems = 0, bricks = 0, energies = 0;
    RECORD(coins, gems, bricks, energies)
  } currency;  // now
  RECORD(productId, coins, gems, energies, noAds, currency)
};
