#pragma once

#include <string>

#include "base/SignInToken.h"

// What the stand-in of a phone's shop gives for a product that was paid for; `receipt` names the purchase.
inline std::string PurchaseToken(const std::string& productId, const std::string& receipt,
                                 const std::string& secret) {
  return receipt + '.' + SignInToken("shop\n" + productId, receipt, secret);
}

inline bool IsPurchaseToken(const std::string& productId, const std::string& token,
                            const std::string& secret) {
  return token == PurchaseToken(productId, token.substr(0, token.find('.')), secret);
}
