/*
 * Colours prices by whether the purse can pay them; a button's energy price is judged afresh every
 * frame.
 */
#include "app/Price.h"

#include "engine/template/Templates.h"

COMPONENT(EnergyPrice);

Color PriceTint(const Money& price, bool isOnButton) {
  if (Of<Purse>().CanPay(price)) return {};
  return Color::Hex(isOnButton ? 0xFFB0A8 : 0xE0372F);
}

void EnergyPrice::OnFrame() {
  auto& text = *Get<::Text>();
  text.SetTint(PriceTint({.energies = std::atoi(text.Shown().c_str())}, true));
}
