#include "match/board/DiceHolder.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/motion/Particles.h"
#include "engine/template/Templates.h"

COMPONENT(DiceHolder);

namespace {

constexpr int kFrames = 16;
constexpr double kThrow = 0.36, kBounce = 0.2, kSettles = 0.14;
constexpr float kHigh = 86, kLow = 20;
constexpr float kSmall = 44;

std::string FrameArt(int frame) {
  return fmt::format("dice/roll-{:02}", frame % kFrames + 1);
}

}  // namespace

void DiceHolder::OnCreate() {
  accumulation->Hide();
  sparkle->Hide();
  halo->Object().Hide();
  rest = face->Object().Position();
}

void DiceHolder::Pose(float height, Vec2 stretch) {
  // Nearer to the eye it is larger.
  float near = 1 + height / 260;
  face->Object().SetPosition(rest + Vec2{0, height});
  face->Object().SetScale(stretch * near);
  shadow->Object().SetScale(std::max(0.45f, 1 - height / 130));
}

Tween DiceHolder::Leap(float height, double seconds, int firstFrame, int frames) {
  return Tween(*face, seconds,
               [=, this] {
                 return [=, this](float part) {
                   Pose(4 * height * part * (1 - part), {1, 1});
                   if (frames > 0) face->SetArt(FrameArt(firstFrame + int(part * float(frames))));
                 };
               })
      .With(Ease::Linear);
}

Routine DiceHolder::Roll(int value) {
  EnableDice(true);
  EnableTouch(false);
  int first = value * 5;
  Leap(kHigh, kThrow, first, 13);
  co_await Seconds(kThrow);
  // The last small bounce already shows what has fallen, still a little askew.
  ShowFace(value);
  face->Object().SetRotation(14);
  TurnTo(face->Object(), 0, kBounce).With(Ease::OutQuad);
  Leap(kLow, kBounce, 0, 0);
  co_await Seconds(kBounce);
  Tween(*face, kSettles, [this] {
    return [this](float part) { Pose(0, {1.12f - 0.12f * part, 0.86f + 0.14f * part}); };
  }).With(Ease::OutBack);
  co_await Seconds(kSettles);
}

void DiceHolder::ShowFace(int value) {
  face->Object().SetRotation(0);
  face->SetArt("dice/face-" + std::to_string(std::clamp(value, 1, 6)));
}

void DiceHolder::EnableTouch(bool on) {
  touchable = on;
  breath.Kill();
  pulse.Kill();
  Pose(0, {1, 1});
  halo->Object().SetShown(on);
  if (!on) return;
  breath = ScaleTo(face->Object(), 1.1f, 0.45).With(Ease::InOutSine).Repeat(-1, true);
  halo->Object().SetScale(0.94f);
  pulse = ScaleTo(halo->Object(), 1.08f, 0.45).With(Ease::InOutSine).Repeat(-1, true);
}

void DiceHolder::EnableDice(bool on) {
  face->Object().SetShown(on);
  shadow->Object().SetShown(on);
  if (!on) halo->Object().Hide();
}

void DiceHolder::ShowAccumulation(const ShortList<int8_t, 10>& values) {
  bool wait = values.count > 1 || (values.count == 1 && values[0] == 6);
  accumulation->SetShown(wait);
  onAccumulation(wait);
  int before = int(accumulation->ChildCount());
  for (auto& old : accumulation->Children()) old->DestroyNow();
  for (int i = 0; i < values.count; ++i) {
    Image& small = SceneObject::Make(*accumulation, "value" + std::to_string(i))->Add<Image>();
    small.SetArt("dice/face-" + std::to_string(values[i]));
    small.Object().SetSize({kSmall, kSmall});
    if (i < before) continue;
    small.Object().SetScale(0);
    ScaleTo(small.Object(), 1, 0.25).With(Ease::OutBack);
  }
}

void DiceHolder::ShowDiceVFX() {
  sparkle->Show();
  for (auto& particles : sparkle->AllBelow<Particles>()) particles->Restart();
}
