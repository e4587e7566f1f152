#pragma once

#include "engine/ui/Button.h"

// What lies around the board: the way out, and a line that says what to do next.
class LudoScreenUI : public Component {
 public:
  TEMPLATE_FIELDS(btnExit, modeName, hintBar, hint, autoPlay, btnDisableAutoBot)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnClickExit();

  void OnClickDisableBot();

  Ref<Button> btnExit, btnDisableAutoBot;
  Ref<::Text> modeName, hint;
  Ref<SceneObject> hintBar, autoPlay;
};
