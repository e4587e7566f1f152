#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"

// Turns steadily about its middle, wherever it is held.
class AutoRotate : public Component {
 public:
  float speed = 100;  // degrees a second, counter-clockwise
  OPTIONAL_FIELDS(speed)

 protected:
  void OnCreate() override;
  void OnBeat() override;
};

// Shows its object where it is hidden and hides it where it is shown, for a button that stands elsewhere.
class VisibilityToggle : public Component {
 public:
  void BtnClick() { Object().SetShown(!Object().IsActive()); }
};

// Some buttons don't react to a tap with two fingers.
struct TouchCountCheck {
  static bool checkTouchCount() { return Of<Input>().Pointers().size() < 2; }
};

enum class ScrollButtonDirection { RIGHT, LEFT };
ENUM_NAMES(ScrollButtonDirection, RIGHT, LEFT)

// The arrow at a list's end: a tap moves the list by a step, a long press goes on. It rests at the end.
class ScrollButton : public Component, public TapHandler {
 public:
  Ref<Scroll> list;
  ScrollButtonDirection direction = ScrollButtonDirection::RIGHT;
  float stepSize = 1;           // 1 moves by as much of the way as the part of the list that is seen
  float scrollFrequency = 0.5;  // seconds from step to step
  TEMPLATE_FIELDS(list, direction)
  OPTIONAL_FIELDS(stepSize, scrollFrequency)

 private:
  void OnFrame() override;
  void OnPress(const Pointer&) override;
  void OnRelease(const Pointer&) override;
  void Step();
  Routine ScrollTo(float position);
  bool usable = true;
  Routine scrolling;
};
