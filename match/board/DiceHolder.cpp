#include "match/board/DiceHolder.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/motion/Particles.h"
#include "engine/template/Templates.h"

COMPONENT(DiceHolder);

namespace {

constexpr int kFrames = 16;
constexpr double kTumbles = 0.5, kSettles = 0.18;
constexpr float kSmall = 46;

std::string FrameArt(int frame) {
  return fmt::format("dice/roll-{:02}", frame % kFrames + 1);
}

}  // namespace

void DiceHolder::OnCreate() {
  accumulation->Hide();
  sparkle->Hide();
}

Routine DiceHolder::Roll(int value) {
  EnableDice(true);
  breath.Kill();
  SceneObject& die = face->Object();
  die.SetScale(1);
  JumpWorldTo(die, die.WorldPosition(), 46, kTumbles);
  TurnTo(die, die.Rotation() - 360, kTumbles).With(Ease::OutQuad);
  for (int frame = 0; frame < kFrames; ++frame) {
    face->SetArt(FrameArt(frame));
    co_await Seconds(kTumbles / kFrames);
  }
  ShowFace(value);
  PunchScale(die, 0.16f, kSettles, 2);
  co_await Seconds(kSettles);
}

void DiceHolder::ShowFace(int value) {
  face->Object().SetRotation(0);
  face->SetArt("dice/face-" + std::to_string(std::clamp(value, 1, 6)));
}

void DiceHolder::EnableTouch(bool on) {
  touchable = on;
  breath.Kill();
  face->Object().SetScale(1);
  if (on) breath = ScaleTo(face->Object(), 1.1f, 0.5).With(Ease::InOutSine).Repeat(-1, true);
}

void DiceHolder::EnableDice(bool on) {
  face->Object().SetShown(on);
  shadow->Object().SetShown(on);
}

void DiceHolder::ShowAccumulation(const ShortList<int8_t, 10>& values) {
  accumulation->SetShown(values.count > 1 || (values.count == 1 && values[0] == 6));
  for (auto& old : accumulation->Children()) old->DestroyNow();
  for (int i = 0; i < values.count; ++i) {
    Image& small = SceneObject::Make(*accumulation, "value" + std::to_string(i))->Add<Image>();
    small.SetArt("dice/face-" + std::to_string(values[i]));
    small.Object().SetSize({kSmall, kSmall});
  }
}

void DiceHolder::ShowDiceVFX() {
  sparkle->Show();
  if (auto particles = sparkle->Get<Particles>()) particles->Restart();
}
