#pragma once

#include "app/OpenClaims.h"
#include "app/PreferenceKeys.h"
#include "store/PurchaseRecords.h"

// Something that was paid for, until the server has booked it.
struct OpenPurchase : ShopPurchase {
  static constexpr const char* preference = kOpenPurchases;
  std::string userId;  // who has paid
  RECORD_BESIDE(ShopPurchase, userId)
};
using OpenPurchases = OpenClaims<OpenPurchase>;
