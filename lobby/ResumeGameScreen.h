#pragma once

#include "engine/ui/Button.h"
#include "match/TablePayloads.h"

// Asks whoever comes to the menu while the server still keeps a seat for them: back to that match, or not?
class ResumeGameScreen : public Component {
 public:
  // Whether there is anything to go back to.
  static bool CanGoBack(const RoomTableId& table);
  // Because the player wants to play; one popup for a table, however many ask.
  static void Open(const RoomTableId& table);
  // By itself: not again for a table about which the player was asked already.
  static void Offer(const RoomTableId& table);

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
// gone.
class ResumeGameLoadingScreen : public Component {
 public:
  static void Open();
  static bool IsOpen();
  static void GiveUp();          // there is no such table any more
  static void TellHowItEnded();  // the player comes too late

 private:
  void OnEnable() override;
  Routine ShowGameResumeLoading();
};
