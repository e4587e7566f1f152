/*
 * Sells products from a fixed table of prices, on a page that stands in for a payment. Buy opens a
 * ShopPage, Ask fills it in and ties each button to an outcome, and End closes the page and
 * answers the buyer. A product without a price, or a page that can't be made, is answered with
 * Failed at once, so a caller has to be ready for its answer before Buy returns.
 */
#include "phone/PhoneShop.h"

#include <fmt/format.h>

#include <map>

#include "base/PurchaseToken.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "phone/BackKey.h"

COMPONENT(ShopPage);

namespace {

// In cents, as a maker enters them at the shop.
const std::map<std::string, int, std::less<>> kPrices = {
    {"varnel.coins.1", 99},   {"varnel.coins.2", 499},  {"varnel.coins.3", 999},  {"varnel.coins.4", 1999},
    {"varnel.coins.5", 4999}, {"varnel.coins.6", 9999}, {"varnel.gems.1", 99},    {"varnel.gems.2", 499},
    {"varnel.gems.3", 999},   {"varnel.gems.4", 1999},  {"varnel.gems.5", 4999},  {"varnel.gems.6", 9999},
    {"varnel.energy.1", 99},  {"varnel.energy.2", 199}, {"varnel.energy.3", 399}, {"varnel.energy.4", 799},
    {"varnel.offer.1", 199},  {"varnel.offer.2", 499},  {"varnel.offer.3", 999},  {"varnel.noads", 299},
};

}  // namespace

std::string PhoneShop::PriceOf(const std::string& product) {
  auto found = kPrices.find(product);
  // 499 becomes "$4.99" and 99 becomes "$0.99"; the two digits keep the zero of an amount such as
  // 1005, "$10.05". Buy takes the empty text to mean that the product isn't sold.
  return found == kPrices.end() ? "" : fmt::format("${}.{:02}", found->second / 100, found->second % 100);
}

void PhoneShop::Buy(const std::string& product, const std::string& name, Done done) {
  bool isSold = !PriceOf(product).empty();
  auto page = isSold ? Of<Templates>().Copy<ShopPage>("ShopPage", Of<Stage>().Scene()) : nullptr;
  page ? page->Ask(product, name, std::move(done)) : done(Outcome::Failed, {});
}

void ShopPage::Ask(const std::string& bought, const std::string& name, PhoneShop::Done answer) {
  productId = bought;
  done = std::move(answer);
  product->Set(name);
  price->Set(PhoneShop::PriceOf(bought));
  using enum PhoneShop::Outcome;
  for (auto& [button, outcome] : {std::pair(btnPay, Paid), {btnCancel, Left}, {btnFail, Failed}})
    button->onClick += {this, [this, outcome] { End(outcome); }};
  Object().KeepAcrossScenes();  // as the shop's own would
  // Going back counts as leaving, the same as btnCancel.
  Of<BackKey>().KeepFor(*this, [this] { End(PhoneShop::Outcome::Left); });
}

void ShopPage::End(PhoneShop::Outcome outcome) {
  // Taken out of the page first, so that a second press finds nothing to call and the purchase is
  // answered once.
  auto answer = std::exchange(done, {});
  Object().Destroy();
  if (!answer) return;
  bool isPaid = outcome == PhoneShop::Outcome::Paid;
  // A fresh random id goes into each token, so two purchases of the same product don't share one.
  // Other outcomes carry an empty token.
  answer(outcome, isPaid ? PurchaseToken(productId, RandomId(20), Of<PhoneShop>().secret) : "");
}
