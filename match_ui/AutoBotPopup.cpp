/*
 * Watches the board in each frame and shows one of two notices while a bot has the own seat in an
 * online match.
 */
#include "match_ui/AutoBotPopup.h"

#include "engine/motion/Bubble.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/online/MatchRequests.h"

COMPONENT(AutoBotPopup);

void AutoBotPopup::OnCreate() {
  btnDisableAutoBot->onClick += {this, [] { MatchRequests::Instance()->AutoDisable(); }};
  objPopup->Hide();
}

AutoBotPopup::Info AutoBotPopup::InfoNow() {
  auto ludo = LudoController::Instance();
  Board& board = TheBoard();
  // An empty table is ruled out before Own() is asked for.
  if (!ludo->IsOnline() || board.player.empty()) return Info::None;
  const Player& own = board.Own();
  if (!own.data.isBot || board.SeatOf(own).status != EPlayerState::PLAYING) return Info::None;
  return board.IsOwnTurn() ? Info::PlaysForYou : Info::CanBeSwitchedOff;
}

void AutoBotPopup::OnFrame() {
  if (Info info = InfoNow(); info != shown) Set_AutoBotInfo(info);
}

void AutoBotPopup::Set_AutoBotInfo(Info info) {
  Info before = std::exchange(shown, info);
  if (info == Info::None) return CloseBubble(*objPopup);
  // The numbers of Info are places in Obj_Info: PlaysForYou is 0, CanBeSwitchedOff is 1.
  for (size_t i = 0; i < Obj_Info.size(); ++i) Obj_Info[i]->SetShown(int(i) == int(info));
  // A change from one notice to the other leaves the bubble open, without a second entrance.
  if (before == Info::None) OpenBubble(*objPopup);
}
