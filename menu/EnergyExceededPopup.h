#pragma once

#include "engine/ui/Button.h"
#include "net/Currencies.h"

// Asks before energy is collected that there is no room for.
class EnergyExceededPopup : public Component {
 public:
  // Collects such a reward: at once, or when the player says so.
  static void Ask(std::optional<GACHA::CurrencyType> reward, HandlerOf<> collect);
  TEMPLATE_FIELDS(Btn_Cancel, Btn_Collect)

 private:
  void OnCreate() override;
  HandlerOf<> collect;
  Ref<Button> Btn_Cancel, Btn_Collect;
};
