#include "account/Payment.h"

#include "account/LoginManager.h"
#include "app/FailedRequest.h"
#include "menu/InsufficientPopups.h"

namespace {

using enum GACHA::CurrencyType;

// Leads to more of what the price asks for.
void OfferMore(const Money& price) {
  for (auto currency : {COIN, GEMS, BRICKS, ENERGY})
    if (price[currency] > 0) return InsufficientCurrencyPopup::Show(InsufficientCurrencyOf(currency));
}

}  // namespace

bool Payment::Begin() const {
  if (!Of<Purse>().CanPay(price)) {
    OfferMore(price);
    return false;
  }
  Of<Purse>().Hold(name, price);
  return true;
}

void Payment::Book() const {
  if (price != Money()) Of<Purse>().Book(-price, name);
}

void Payment::OnFailed(const CRestErrorResponse& reply) const {
  // Another phone may have spent it.
  if (reply.Data.find("not_enough") != reply.Data.npos)
    OfferMore(price);
  else
    TellWhy(reply);
  if (IsRefused(reply))
    Of<Purse>().Release(name);
  else
    Of<Purse>().ReleaseWithBalance(name);
  LoginManager::Instance()->GetUserProfile();
}
