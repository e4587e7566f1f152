#pragma once

#include "engine/ui/Button.h"

// What lies around the board: the ways to the exit, the settings and the rules, what there is to win, what
// the player owns, and a line that says what to do next.
class LudoScreenUI : public Component {
 public:
  TEMPLATE_FIELDS(topBar, btnExit, btnSetting, btnInfo, btnGems, modeName, GameAmountUI, gameRoomAmount,
                  ResourceUI, coinUI, brickUI, imgBg, hintBar, hint, rollPlace)

 private:
  void OnCreate() override;
  void OnFrame() override;
  // The device's own back key.
  void OnClickBack();
  void OnGemsClicked();
  void ShowUIPanel();
  void SetInventoryTheme();
  void UpdatePollAmount();
  void ShowBars();
  void ShowHint();

  Ref<Button> btnExit, btnSetting, btnInfo, btnGems;
  Ref<::Text> modeName, gameRoomAmount, hint;
  Ref<SceneObject> GameAmountUI, ResourceUI, coinUI, brickUI, imgBg, hintBar;
  Ref<Fader> topBar, rollPlace;
};
