/*
 * Raises the scene that holds the focused component while a phone's keyboard hides the lower part
 * of the screen, and lowers it again. Lift gets its goal from HeightFor and goes a limited step
 * towards it; AboveKeyboard shrinks its own object instead, and HeightFor then asks for no lift.
 */
#include "engine/input/PhoneKeyboard.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"

COMPONENT(AboveKeyboard);
COMPONENT(TypedTogether);

namespace {

// Nothing moves down again under a finger, which would miss what it presses.
bool MayMove(float from, float to) {
  return to > from || Of<Input>().Pointers().empty();
}

}  // namespace

PhoneKeyboard::PhoneKeyboard() {
  Of<Stage>().At(Phase::Input, [this] { Lift(); });
}

float PhoneKeyboard::HiddenHeight() const {
  return Of<Input>().Focus() ? height : 0;
}

// How far its scene has to move up.
float PhoneKeyboard::HeightFor(SceneObject& typed) const {
  constexpr float kGap = 30;
  if (typed.GetAbove<AboveKeyboard>()) return 0;
  auto together = typed.GetAbove<TypedTogether>();
  SceneObject& seen = together ? together->Object() : typed;
  // The foot is taken as if the scene weren't lifted, or the goal would chase itself. With 400
  // hidden, a foot at 250 needs 180; one at 500 needs none.
  float foot = seen.ToWorld({0, seen.Bounds().y}).y - scene->Position().y + Of<Stage>().SafeArea().y;
  return std::round(std::clamp(HiddenHeight() + kGap - foot, 0.f, HiddenHeight()));
}

void PhoneKeyboard::Lift() {
  constexpr float kSpeed = 8000;  // units in a second
  float wanted = 0;
  if (HiddenHeight() > 0) {
    SceneObject& typed = Of<Input>().Focus()->Object();
    for (scene = &typed; scene->Parent();) scene = scene->Parent();
    wanted = HeightFor(typed);
  }
  if ((lifted == 0 && wanted == 0) || !MayMove(lifted, wanted)) return;
  auto& stage = Of<Stage>();
  float step = kSpeed * float(stage.Delta());
  lifted += std::clamp(wanted - lifted, -step, step);
  Rect safe = stage.SafeArea();
  auto tops = stage.Scenes();
  tops.push_back(&stage.Kept());
  for (auto& top : tops) top->SetPosition({safe.x, safe.y + (top == scene ? lifted : 0)});
}

void AboveKeyboard::OnFrame() {
  float taken = std::max(0.f, Of<PhoneKeyboard>().HiddenHeight() - Of<Stage>().SafeArea().y);
  auto place = Object().Place();
  // The height taken last time is read back from the size, which is its negative.
  if (!MayMove(-place.size.y, taken)) return;
  place.position.y = taken / 2;
  place.size.y = -taken;
  Object().SetPlace(place);
}
