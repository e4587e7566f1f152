#pragma once

#include "engine/ui/Button.h"

// Asks whoever comes to the menu while the server still keeps a seat for them: back to that match, or not?
class ResumeGameScreen : public Component {
 public:
  TEMPLATE_FIELDS(btnYes, btnNo, btnback, question)

 private:
  void OnCreate() override;
  void OnClickYes();
  void OnClickNo();
  void Close();
  void PlayerLeftCallBack(const std::string& answer);

  Ref<Button> btnYes, btnNo, btnback;
  Ref<::Text> question;
};

// On the way from the menu to a table: asks how it stands until its board can open, or it turns out to be
// gone. While the connection is missing a popup says so.
class ResumeGameLoadingScreen : public Component {
  void OnEnable() override;
  void OnDisable() override;
  void OnGone(bool isOver);
  void CheckForInternet(bool available);
  Routine ShowGameResumeLoading();
};
