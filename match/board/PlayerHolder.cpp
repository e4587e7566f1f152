#include "match/board/PlayerHolder.h"

#include "app/PlayerNameUtils.h"
#include "engine/template/Templates.h"
#include "match/board/SeatArt.h"

COMPONENT(PlayerHolder);

void PlayerHolder::OnCreate() {
  for (auto& hidden : {timerFill, glow, winBadge, exitIcon, autoBotIndicator}) hidden->Object().Hide();
}

void PlayerHolder::LoadImage(const Player& player, EColor color, const std::string& picture) {
  Object().Show();
  panel->SetArt("ui/seat-" + ArtNameOf(color));
  frame->SetArt("people/frame-" + ArtNameOf(color));
  profilePic->SetArt(picture);
  playerName->Set(PlayerNameUtils::InGameName(player.data.name));
  dice->EnableDice(false);
}

void PlayerHolder::LookLeft() {
  for (auto& part : panel->Object().Children()) part->MirrorPlace();
  playerName->align = TextAlign::End;
}

void PlayerHolder::ShowTurn(bool on) {
  glow->Object().SetShown(on);
  turn.Kill();
  Object().SetScale(1);
  if (!on) return;
  turn = Tween(*glow, 0.6,
               [glow = glow.get()] { return [glow](float part) { glow->SetOpacity(1 - 0.55f * part); }; })
             .With(Ease::InOutSine)
             .Repeat(-1, true);
  PunchScale(Object(), 0.05f, 0.35, 2);
}

void PlayerHolder::StartTimer(double seconds) {
  if (!clock.IsDone()) return;
  timerFill->Object().Show();
  timerFill->SetFill(1);
  clock = Tween(*timerFill, seconds, [fill = timerFill.get()] {
            return [fill](float part) { fill->SetFill(1 - part); };
          }).With(Ease::Linear);
}

void PlayerHolder::ResetTimer() {
  clock.Kill();
  timerFill->SetFill(1);
  timerFill->Object().Hide();
}

float PlayerHolder::TimerFillAmount() const {
  return timerFill->FillAmount();
}

void PlayerHolder::ShowWinBadge(int place) {
  winBadge->SetArt("icons/medal-" + std::to_string(place + 1));
  winBadge->Object().Show();
  winBadge->Object().SetScale(0);
  ScaleTo(winBadge->Object(), 1, 0.4).With(Ease::OutBack);
}

void PlayerHolder::ShowExit() {
  exitIcon->Object().Show();
  dice->EnableDice(false);
  ShowTurn(false);
  ResetTimer();
}

void PlayerHolder::ShowAutoPlay(bool on) {
  autoBotIndicator->Object().SetShown(on);
}
