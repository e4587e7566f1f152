/*
 * Small components that work on their own object or on a list. ScrollButton checks each frame
 * whether its list can still move, repeats Step while it is pressed, and lets a routine glide the
 * list to each new position.
 */
#include "app/SmallBehaviours.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(AutoRotate);
COMPONENT(VisibilityToggle);
COMPONENT(ScrollButton);

void AutoRotate::OnCreate() {
  SceneObject& object = Object();
  // Moves the object by the way from its old pivot to its middle, so it stays in place when the
  // pivot changes. A middle 50 to the right at scale 2 makes 100.
  object.SetPosition(object.Position() + object.Bounds().Center() * object.Scale());
  object.SetPivot({0.5f, 0.5f});
}

void AutoRotate::OnBeat() {
  Object().SetRotation(std::fmod(Object().Rotation() + speed * float(Of<Stage>().BeatDelta()), 360.f));
}

void ScrollButton::OnFrame() {
  // Rounded, so that a list that stops at 0.998 counts as being at its end, 1.
  float position = float(RoundEven(list->Position(), 2));
  float end = direction == ScrollButtonDirection::LEFT ? 0 : 1;
  bool canMove = list->SeenPart() < 1 && position != end;
  if (canMove == usable) return;
  usable = canMove;
  if (auto face = Get<Image>()) face->SetOpacity(usable ? 1 : 0.35f);
  // The finger may still be down at the end of the list, so the repeated steps are cancelled here
  // too.
  if (!usable) OnRelease({});
}

void ScrollButton::OnPress(const Pointer&) {
  if (usable) CallEvery(0, scrollFrequency, &ScrollButton::Step);
}

void ScrollButton::OnRelease(const Pointer&) {
  CancelCalls(&ScrollButton::Step);
}

void ScrollButton::Step() {
  // With a quarter of the list seen and a stepSize of 1, a step to the right goes from 0.5 to
  // 0.75.
  float step = stepSize * float(RoundEven(list->SeenPart(), 2));
  float to = list->Position() + (direction == ScrollButtonDirection::LEFT ? -step : step);
  // Two glides at once would both set the list's position, so the old one ends first and the new
  // one starts from wherever the list is by then.
  scrolling.Stop();
  scrolling = ScrollTo(std::clamp(to, 0.f, 1.f));
}

Routine ScrollButton::ScrollTo(float position) {
  // A second for any way, unless the next step comes first.
  float from = list->Position(), part = 0;
  while (part < 1) {
    part = std::min(1.f, part + float(Of<Stage>().Delta()));
    list->SetPosition(from + (position - from) * part);
    co_await NextFrame();
  }
}
