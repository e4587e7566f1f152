#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Tells the player, once, that a purchase was given back.
class CRefundPopup : public Component {
 public:
  Ref<Button> OkayBtn;
  TEMPLATE_FIELDS(OkayBtn)

 private:
  void OnCreate() override;
  void OnDisable() override;
};
