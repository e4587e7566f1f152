#pragma once

#include <functional>
#include <string>

#include "engine/ui/Button.h"

// The phone's own shop, where players pay with money: `Of<PhoneShop>()`. On a phone its page lies over the
// game; here the game draws one, on which nobody pays anything.
class PhoneShop {
 public:
  enum class Outcome { Paid, Left, Failed };
  // The token is the shop's word for a purchase that was paid for.
  using Done = std::function<void(Outcome outcome, const std::string& token)>;
  // `name` is what stands on its page.
  void Buy(const std::string& product, const std::string& name, Done done);
  // In the player's money, "$4.99"; empty for what isn't sold there.
  static std::string PriceOf(const std::string& product);

  std::string secret;  // proves to the game server that the shop has been paid
};

// The page itself.
class ShopPage : public Component {
 public:
  void Ask(const std::string& product, const std::string& name, PhoneShop::Done done);
  TEMPLATE_FIELDS(product, price, btnPay, btnCancel, btnFail)

 private:
  void End(PhoneShop::Outcome outcome);

  std::string productId;
  PhoneShop::Done done;
  Ref<::Text> product, price;
  Ref<Button> btnPay, btnCancel, btnFail;
};
