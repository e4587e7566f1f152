/*
 * Shows one seat's die through its turn, and the values still to be played. A roll is a chain of
 * timed tweens: a high arc with the tumbling die, a low one with the face, then a squash.
 * Breathing and rattling share the tween `breath`, so starting one ends the other, and
 * EnableTouch(false) ends both. `presence` moves the die in and out, `leaving` the row of waiting
 * values. SetDiceImages() has to come first, since the faces are drawn from the dice it stores.
 */
#include "match/board/DiceHolder.h"

#include <algorithm>

#include "app/ChestRewards.h"
#include "app/ItemArt.h"
#include "engine/template/Templates.h"
#include "engine/ui/Particles.h"
#include "items/ItemEffect.h"

COMPONENT(DiceHolder);

namespace {

constexpr double kThrow = 0.36, kBounce = 0.2, kSettles = 0.14;
constexpr float kHigh = 86, kLow = 20;
constexpr double kAppears = 0.25, kIsRead = 0.5, kLeaves = 0.2;
constexpr float kSmall = 44;
constexpr int kSix = 6;

}  // namespace

void DiceHolder::OnCreate() {
  for (auto& hidden : {accumulation, sparkle, die}) hidden->Hide();
  tumbling->Object().Hide();
  halo->Object().Hide();
  // Pose() counts each height from here.
  rest = face->Object().Position();
}

void DiceHolder::SetDiceImages(int diceId) {
  dice = diceId;
  tumbling->SetDiceImages(dice);
  HideDiceVFX();
  ShowFace(kSix);
}

// At the top of the throw, height 86, the die is 1 + 86 / 260 = 1.33 times its size; the shadow
// would shrink to 0.34 and is held at 0.45.
void DiceHolder::Pose(float height, Vec2 stretch) {
  // Nearer to the eye it is larger.
  float near = 1 + height / 260;
  for (SceneObject* shown : {&face->Object(), &tumbling->Object()}) {
    shown->SetPosition(rest + Vec2{0, height});
    shown->SetScale(stretch * near);
  }
  shadow->Object().SetScale(std::max(0.45f, 1 - height / 130));
}

Tween DiceHolder::Leap(float height, double seconds) {
  return Tween(*this, seconds,
               [=, this] {
                 return [=, this](float part) {
                   // A parabola: 0 at both ends and the full height at part 0.5, where 4 * 0.5 *
                   // 0.5 is 1.
                   Pose(4 * height * part * (1 - part), {1, 1});
                   tumbling->Turn(part);
                 };
               })
      .With(Ease::Linear);
}

void DiceHolder::Tumble(bool on) {
  tumbling->Object().SetShown(on);
  face->Object().SetShown(!on);
}

Routine DiceHolder::Roll(int value) {
  // EnableDice() may bring back the still face and EnableTouch() resets the pose, so both come
  // before Tumble(true) and the first leap.
  EnableDice(true);
  EnableTouch(false);
  HideDiceVFX();
  ShowAsLost(false);  // it may fall instead of one that was
  tumbling->SetValue(value);
  Tumble(true);
  Leap(kHigh, kThrow);
  co_await Seconds(kThrow);
  // The last small bounce already shows what has fallen, still a little askew.
  ShowFace(value);
  // Set after ShowFace(), which turns the face back to 0.
  face->Object().SetRotation(14);
  TurnTo(face->Object(), 0, kBounce).With(Ease::OutQuad);
  Leap(kLow, kBounce);
  co_await Seconds(kBounce);
  Tween(*face, kSettles, [this] {
    return [this](float part) { Pose(0, {1.12f - 0.12f * part, 0.86f + 0.14f * part}); };
  }).With(Ease::OutBack);
  co_await Seconds(kSettles);
}

void DiceHolder::Rattle() {
  breath.Kill();  // of one that may be rolled again
  breath = Tween(*face, 0.09, [this] {
             return [this](float part) {
               Pose(10, {1, 1});
               face->Object().SetRotation(18 * part - 9);
             };
           }).Repeat(-1, true);
}

void DiceHolder::ShowFace(int value) {
  Tumble(false);
  face->Object().SetRotation(0);
  face->SetArt(DiceArt(dice, value));
}

void DiceHolder::EnableTouch(bool on) {
  touchable = on;
  breath.Kill();
  pulse.Kill();
  Pose(0, {1, 1});
  face->Object().SetRotation(0);
  halo->Object().SetShown(on);
  if (!on) return;
  breath = ScaleTo(face->Object(), 1.1f, 0.45).With(Ease::InOutSine).Repeat(-1, true);
  halo->Object().SetScale(0.94f);
  pulse = ScaleTo(halo->Object(), 1.08f, 0.45).With(Ease::InOutSine).Repeat(-1, true);
}

void DiceHolder::EnableDice(bool on) {
  if (!on) halo->Object().Hide();
  // Asking for the same state again stops here, so repeated calls don't restart the tween.
  if (std::exchange(isOut, on) == on) return;
  // Without this, a departure still pending would hide a die that has come back.
  presence.Kill();
  if (!on) {
    presence = ScaleTo(*die, 0, kLeaves).With(Ease::InBack).After(kIsRead).OnDone([this] { die->Hide(); });
    return;
  }
  face->SetTint({});
  Tumble(false);
  if (!die->IsShown()) die->SetScale(0);
  die->Show();
  presence = ScaleTo(*die, 1, kAppears).With(Ease::OutBack);
}

void DiceHolder::ShowAccumulation(const ShortList<int8_t, 10>& values) {
  // A lone 4 isn't laid beside the die, a lone 6 is. Once 6 and 4 were waiting and the 6 is
  // played, the 4 stays, because something was waiting already.
  bool waits = values.count > 1 || (values.count == 1 && (values[0] == kSix || !waiting.empty()));
  if (!waits) {
    if (waiting.empty()) return;
    waiting.clear();
    // Lost values stay readable for half a second before they shrink.
    double delay = std::exchange(isVoid, false) ? kIsRead : 0;
    leaving = ScaleTo(*accumulation, 0, kLeaves).With(Ease::InBack).After(delay).OnDone([this] {
      for (auto& old : accumulation->Children()) old->DestroyNow();
      accumulation->Hide();
      onAccumulation(false);
    });
    return;
  }
  leaving.Kill(true);
  accumulation->Show();
  accumulation->SetScale(1);
  onAccumulation(true);
  // What was played shrinks away, what is new springs in.
  int kept = 0;
  // Both lists are matched in order: with 6, 6, 4 shown and 6, 4 given, the first 6 and the 4 stay
  // and the second 6 shrinks away.
  std::erase_if(waiting, [&](Waiting& shown) {
    if (kept < values.count && shown.value == values[kept]) return ++kept, false;
    SceneObject& used = shown.face->Object();
    ScaleTo(used, 0, kLeaves).With(Ease::InBack).OnDone([&used] { used.Destroy(); });
    return true;
  });
  for (int i = kept; i < values.count; ++i) AddValue(values[i]);
}

void DiceHolder::AddValue(int value) {
  Image& small = SceneObject::Make(*accumulation, "waits-" + std::to_string(value))->Add<Image>();
  small.SetArt(DiceArt(dice, value));
  small.corner = kSmall * 0.2f;
  small.Object().SetSize({kSmall, kSmall});
  small.Object().SetScale(0);
  ScaleTo(small.Object(), 1, kAppears).With(Ease::OutBack);
  waiting.push_back({value, &small});
}

void DiceHolder::ShowVoid() {
  ShowAsLost(true);
  PunchRotation(*die, 20, kIsRead, 4);
}

void DiceHolder::ShowAsLost(bool on) {
  constexpr Color kLost{0.55f, 0.5f, 0.68f, 1};
  isVoid = on;
  face->SetTint(on ? kLost : Color());
  for (auto& shown : waiting) shown.face->SetTint(on ? kLost : Color());
}

void DiceHolder::ShowDiceVFX() {
  constexpr double kLasts = 2;
  sparkle->Show();
  for (auto& particles : sparkle->AllBelow<Particles>(Look::Shown)) particles->Restart();
  ShowItemEffect(face->Object(), EquipmentItemType::DICE, dice);
  CallLater(kLasts, &DiceHolder::HideDiceVFX);
}

void DiceHolder::HideDiceVFX() {
  // Drops the timer of an earlier six, which could otherwise end a later one's effect too soon.
  CancelCalls(&DiceHolder::HideDiceVFX);
  ShowItemEffect(face->Object(), EquipmentItemType::DICE, 0);
}
