#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "match/Board.h"
#include "match/board/DiceHolder.h"

// The panel of a seat beside the board: who sits there, the dice, whose turn it is and how long it may last.
class PlayerHolder : public Component {
 public:
  // The seat that it speaks for from now on.
  void LoadImage(const Player& player, EColor color);
  // Panels on the right side of the board look the other way.
  void LookLeft();
  void ShowCoins(int64_t coins);
  void UpdateCoins(int64_t coins);
  // Online the other players can be given something.
  void AllowGifts(bool on);
  // A computer on this device has a face of its own.
  static void ShowPicture(const Player& player, Image& picture);
  // Nobody sits there yet: faces go by until somebody does.
  void ShowSearching(EColor color);

  void ShowTurn(bool on);
  // Online the clock runs: a ring around the picture, of which so many seconds are left. One that has begun
  // runs on.
  void StartTimer(double seconds, double left);
  void ResetTimer();
  // Its place, from 0; the last one gets no badge.
  void ShowWinBadge(int place);
  // Something won has arrived at the picture.
  void XpGainAnimation();
  void ShowExit();
  void ShowAutoPlay(bool on);
  // Says something in a bubble that is as large as the text.
  void DisplayChatPopup(const std::string& text);

  Ref<DiceHolder> dice;
  Ref<Image> profilePic;
  TEMPLATE_FIELDS(dice, profilePic, panel, frame, timerFill, glow, playerName, winBadge, exitIcon,
                  autoBotIndicator, btnProfile, btnGift, searchIcon, info, coinBox, coins, bubble,
                  bubblePlate, bubbleTail, message)

 private:
  void OnCreate() override;
  // Its colour, and nothing else yet.
  void Clear(EColor color);
  Routine Search();
  void ShowProfile();
  void OnClickGift();
  void FollowPurse();
  void OnAccumulation(bool shows);
  void HideChat();

  Ref<Image> panel, frame, timerFill, glow, winBadge, exitIcon, autoBotIndicator, searchIcon;
  Ref<Button> btnProfile, btnGift;
  Ref<::Text> playerName, coins, message;
  Ref<SceneObject> coinBox, bubble, bubblePlate, bubbleTail;
  Ref<Stack> info;

  Tween turn, clock;
  Routine searching;
  int seat = 0;
  bool looksLeft = false, hasCoins = false;
};
