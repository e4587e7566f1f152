#pragma once

#include "engine/ui/Button.h"

// Asks before a match is left, and in the menu before the game is quit.
class GamePlayExitPopUp : public Component {
 public:
  TEMPLATE_FIELDS(title, question, btnStay, btnLeave)

 private:
  void OnCreate() override;
  void OnEnable() override { SetUIText(); }
  void OnFrame() override;
  void SetUIText();
  void OnClickYes();
  void OnClickNo();

  Ref<::Text> title, question;
  Ref<Button> btnStay, btnLeave;
};
