#include "engine/input/SecondTaps.h"

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/input/Input.h"

namespace {

constexpr float kOnePlace = 100;  // so near are two taps of a finger that stays, even a clumsy one
constexpr float kAllOver = 0.8f;  // of the screen
constexpr double kQuickly = 0.5, kAtMost = 1;

std::string NameOf(Component* tapped) {
  return tapped ? tapped->Object().Path() : "";
}

bool FillsScreen(Component* tapped) {
  Vec2 size = tapped ? tapped->Object().Size() : Vec2{}, screen = Of<Stage>().ScreenSize();
  return size.x * size.y > screen.x * screen.y * kAllOver;
}

}  // namespace

bool SecondTaps::IsMeant(Vec2 place, Component* found) {
  double now = Of<Stage>().Time();
  bool isMeant = !FollowsAtOnce(place) || IsExpected(found);
  followedAt = now;
  if (!isMeant) return false;
  last = place;
  name = NameOf(found);
  tapped = found;
  countedAt = now;
  return true;
}

void SecondTaps::OnMissed(Vec2 place) {
  if (FollowsAtOnce(place)) followedAt = Of<Stage>().Time();
}

bool SecondTaps::IsNear(Vec2 place) const {
  constexpr float kNear = 150;
  return (place - last).Length() < kNear;
}

// Of many in a row, those that went astray count too, but nobody taps in vain for long.
bool SecondTaps::FollowsAtOnce(Vec2 place) const {
  double now = Of<Stage>().Time();
  return !name.empty() && (place - last).Length() < kOnePlace && now - followedAt < kQuickly &&
         now - countedAt < kAtMost;
}

bool SecondTaps::IsExpected(Component* found) const {
  auto isSame = [this](Component* other) { return other && tapped == other && NameOf(other) == name; };
  if (isSame(found)) return true;
  // Whoever has tapped something away goes on at once where a tap anywhere does that.
  bool isGone = !tapped || !tapped->Object().IsActive();
  if (isGone && FillsScreen(found)) return true;
  // It still lies there, and was missed: what lies beside it can be tapped at once.
  return !FillsScreen(tapped.get()) && isSame(Of<Input>().Tappable(last));
}
