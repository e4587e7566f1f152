#pragma once

#include "app/WaitingButton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// The ship lies ready: for an energy it sails out to raid somebody. Whoever has none may be given some.
class ShipPopup : public Component {
 public:
  TEMPLATE_FIELDS(raidButton, buyEnergyBtn, closeBtn, freeFTUEObj, price)

 private:
  void OnCreate() override;
  void OnEnable() override { ShowPrice(); }
  void OnDisable() override;
  void OnclickRaid();
  void ShowPrice();

  Ref<WaitingButton> raidButton;
  Ref<Button> buyEnergyBtn, closeBtn;
  Ref<SceneObject> freeFTUEObj, price;
};
