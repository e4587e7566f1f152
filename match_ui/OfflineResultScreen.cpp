#include "match_ui/OfflineResultScreen.h"

#include <algorithm>

#include "app/PlayerNameUtils.h"
#include "app/SoundManager.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LastMatch.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match/TheMatch.h"
#include "match_ui/PlayerResultUi.h"

COMPONENT(OfflineResultScreen);

namespace {

// Those who have finished first, by their places; then who still plays, has lost, has left.
std::vector<int> ResultOrder(const Board& board) {
  std::vector<int> order;
  for (auto& player : board.player) order.push_back(player.id);
  std::ranges::stable_sort(order, {}, [&](int i) {
    auto& seat = board.position.seats[size_t(i)];
    return std::pair(board.HasWon(i) ? 0 : int(seat.status), int(seat.place));
  });
  return order;
}

// Several people at this device: one of them has won, but not "you".
bool IsShared() {
  return TheMatch().playerTap.MainGameType == EGameType::PASSNPLAY && !TheMatch().IsAI;
}

bool HasWon() {
  return !IsShared() && BoardController::Instance()
                                ->board.position.seats[size_t(LudoController::Instance()->SelfId)]
                                .place == 0;
}

int StillPlaying(const Board& board) {
  return int(std::ranges::count_if(
      board.player, [&](auto& player) { return board.SeatOf(player).status == EPlayerState::PLAYING; }));
}

}  // namespace

void OfflineResultScreen::OnCreate() {
  Menu_Btn->onClick += Handler(this, &OfflineResultScreen::OnClickMenu);
  WatchGameBtn->onClick += Handler(this, &OfflineResultScreen::WatchGame);
  btnNextGame->onClick += Handler(this, &OfflineResultScreen::NextGame);
}

void OfflineResultScreen::OnEnable() {
  if (!LudoController::Instance()) return;
  SavedMatches::RemoveLoaded();
  Of<Device>().Protected().Set("PlayerSeenResult", true);
  UpdateData();
  trophy->SetScale(0);
  ScaleTo(*trophy, 1, 0.5).With(Ease::OutBack, 2.5f);
  // Whoever has lost to others far away hears nothing.
  if (!TheMatch().IsOnline() || HasWon())
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1,
                                             EGameSfx::LUDO_COMPLETION_ONESHOT);
}

void OfflineResultScreen::UpdateData() {
  Board& board = BoardController::Instance()->board;
  fireworkEffects->SetShown(HasWon() || IsShared());
  auto order = ResultOrder(board);
  if (IsShared())
    resultTitle->SetTerm("ui.match.winner",
                         {PlayerNameUtils::InResultName(board.player[size_t(order[0])].data.name)});
  else
    resultTitle->SetTerm(HasWon() ? "ui.match.won" : "ui.match.over");
  bool goesOn = StillPlaying(board) > 1;
  WatchGameBtn->Object().SetShown(goesOn);
  btnNextGame->Object().SetShown(!goesOn);
  for (auto& old : rows->Children()) old->DestroyNow();
  double delay = 0.15;
  for (int seat : order) {
    const Player& player = board.player[size_t(seat)];
    auto made = Of<Templates>().Copy<PlayerResultUi>(row, *rows);
    made->ShowResultData(player, board.SeatOf(player));
    made->Object().SetScale(0);
    ScaleTo(made->Object(), 1, 0.3).With(Ease::OutBack).After(delay);
    delay += 0.15;
  }
}

void OfflineResultScreen::WatchGame() {
  LudoController::Instance()->WatchGame();
}

void OfflineResultScreen::NextGame() {
  TheLastMatch().GotoMenuMode = TheMatch().playerTap.MainGameType;
  OnClickMenu();
}

void OfflineResultScreen::OnClickMenu() {
  LudoController::Instance()->BackClicked();
}
