#include "match_ui/OfflineResultScreen.h"

#include "app/SoundManager.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/SavedMatches.h"
#include "match_ui/PlayerResultUi.h"

COMPONENT(OfflineResultScreen);

void OfflineResultScreen::OnCreate() {
  Menu_Btn->onClick += Handler(this, &OfflineResultScreen::OnClickMenu);
}

void OfflineResultScreen::OnEnable() {
  if (!LudoController::Instance()) return;
  SavedMatches::RemoveLoaded();
  UpdateData();
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1,
                                           EGameSfx::LUDO_COMPLETION_ONESHOT);
}

void OfflineResultScreen::UpdateData() {
  Board& board = BoardController::Instance()->board;
  auto& ludo = *LudoController::Instance();
  resultTitle->SetTerm(board.HasWon(ludo.SelfId) && board.position.seats[size_t(ludo.SelfId)].place == 0
                           ? "ui.match.won"
                           : "ui.match.over");
  for (auto& old : rows->Children()) old->DestroyNow();
  double delay = 0.15;
  for (int seat : board.PlayerResultList()) {
    const Player& player = board.player[size_t(seat)];
    auto made = Of<Templates>().Copy<PlayerResultUi>(row, *rows);
    made->ShowResultData(player, board.SeatOf(player), ludo.PictureOf(player));
    made->Object().SetScale(0);
    ScaleTo(made->Object(), 1, 0.3).With(Ease::OutBack).After(delay);
    delay += 0.15;
  }
}

void OfflineResultScreen::OnClickMenu() {
  LudoController::Instance()->GoToMainMenu();
}
