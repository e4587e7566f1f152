#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "menu/MenuPage.h"
#include "net/RestAPI.h"

// Body of POST "/user/submit_feedback" and "/user/rate_us".
struct CContactData {
  std::string emailId, userId, issue, message;
  int stars = 0;
  std::string name;  // only with a rating
  RECORD(emailId, userId, issue, message, stars, name)
};

// A letter to those who make the game, with a small sum that keeps machines away.
class ContactUsScreen : public MenuPage {
 public:
  // Where the player came from.
  enum class PopUpAt { Compose = 1, Rate, BlockedPlayer };
  // With the stars of whoever has just rated the game.
  static void Open(PopUpAt from, int stars = 0);

  static bool validateEmail(std::string_view address);
  static bool validateMessage(const std::string& message);

  TEMPLATE_FIELDS(Text_PlayerId, Text_Question, Text_MailText, IF_Email, IF_Answer, IF_Message, Dd_IssuesList,
                  Btn_Send, Btn_MailText)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnBack() override;
  void Leave();

  void Generate_Question();
  const char* WhatIsMissing() const;
  void BtnAct_Send();
  void Post_ContactUsAPI();
  void OnSent(const CRestResponse& reply);
  void OnRefused(const CRestErrorResponse& reply);
  void OnClickSupportMail();

  Ref<::Text> Text_PlayerId, Text_Question, Text_MailText;
  Ref<InputField> IF_Email, IF_Answer, IF_Message;
  Ref<DropDown> Dd_IssuesList;
  Ref<Button> Btn_Send, Btn_MailText;
  int ianswer = 0;
  bool isSending = false;
};
