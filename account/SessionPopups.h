#pragma once

#include "account/AccountPopups.h"

// The two ways in which the server ends a session.

// The account plays on another device now: here again, or not?
class DisconnectePopUp : public QuestionPopup {
  void OnEnable() override;
  void OnDisable() override;
  void OnQuit() override;
  void BtnAct_Continue() override;
  void BtnAct_Cancel() override;
  void GiveUp();
  void ResponceExecuteCallback(const std::string& answer);
};

// The player has to sign in again. A screen, and nothing lies behind it.
class AutoLogOut_PopUp : public Component {
 public:
  TEMPLATE_FIELDS(Btn_Continue)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void OnQuit() override { BtnAct_Continue(); }
  void BtnAct_Continue();
  Ref<Button> Btn_Continue;
};
