#pragma once

#include "app/WaitingButton.h"
#include "city/MapRecords.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// What the bank's plot or the wreck of the ship costs: either is built for bricks.
class SpecialBusinessPopup : public Component {
 public:
  TEMPLATE_FIELDS(buildBtn, brickValue, btnClose)

 protected:
  explicit SpecialBusinessPopup(SpecialBusinessType type) : type(type) {}
  // Once the city has it.
  virtual void OnBuilt() = 0;

 private:
  void OnCreate() override;
  void OnEnable() override { buildBtn->SetWaiting(false); }
  void OnCity();
  int bricksNeeded() const;
  void OnClickBuildButton();

  SpecialBusinessType type;
  Ref<WaitingButton> buildBtn;
  Ref<Button> btnClose;
  Ref<::Text> brickValue;
};

class BuildBankPopup : public SpecialBusinessPopup {
 public:
  BuildBankPopup() : SpecialBusinessPopup(SpecialBusinessType::Bank) {}

 private:
  void OnBuilt() override;
};

class BuildShipPopup : public SpecialBusinessPopup {
 public:
  BuildShipPopup() : SpecialBusinessPopup(SpecialBusinessType::Ship) {}

 private:
  void OnBuilt() override;
};
