#pragma once

#include "engine/ui/Button.h"

// Explains the dice power-ups: one page for matches against the computer, one for those online.
class MainMenuPowerupInfo : public Component {
 public:
  enum class Modeselected { VIPPowerupInfo, vsComputerPowerupInfo };
  void OnClickHeaderTab(Modeselected mode);
  TEMPLATE_FIELDS(btnBack, btnVIPMode, btnVsComputerMode, objVIPModePowerupInfo, objVsComputerPowerupInfo)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnClickBack();

  Ref<Button> btnBack, btnVIPMode, btnVsComputerMode;
  Ref<SceneObject> objVIPModePowerupInfo, objVsComputerPowerupInfo;
};
