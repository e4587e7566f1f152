#pragma once

#include "engine/ui/Button.h"

// Asks before a match is left, and in the menu before the game is quit. An ad may lie in its middle.
class GamePlayExitPopUp : public Component {
 public:
  TEMPLATE_FIELDS(panel, title, question, btnStay, btnLeave)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;
  void SetUIText();
  void MakeRoomForAd();
  Routine ShowAd();
  void OnClickYes();
  void OnClickNo();

  Ref<SceneObject> panel;
  Vec2 size;  // of the panel without an ad
  bool isCovered = false;
  Ref<::Text> title, question;
  Ref<Button> btnStay, btnLeave;
};
