#pragma once

#include "engine/ui/Button.h"

// What lies around the board: the way out, what there is to win, and a line that says what to do next.
class LudoScreenUI : public Component {
 public:
  TEMPLATE_FIELDS(btnExit, modeName, GameAmountUI, gameRoomAmount, hintBar, hint, autoPlay, btnDisableAutoBot)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnClickExit();
  // The device's own back key.
  void OnClickBack();
  void UpdatePollAmount();

  void OnClickDisableBot();

  Ref<Button> btnExit, btnDisableAutoBot;
  Ref<::Text> modeName, gameRoomAmount, hint;
  Ref<SceneObject> GameAmountUI, hintBar, autoPlay;
};
