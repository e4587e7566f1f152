#pragma once

#include "engine/core/Operation.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// Anything that can be tapped: it gives way under the finger and tells its listeners.
class Button : public Component, public TapHandler {
 public:
  Event<> onClick;
  bool IsUsable() const { return usable; }
  // One that can't be used now looks plain and doesn't react.
  void SetUsable(bool usable);
  // As if it had been tapped.
  void Click();

  std::string click = "yes";  // the sound; "no" for none
  OPTIONAL_FIELDS(click, usable)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void OnPress(const Pointer&) override;
  void OnRelease(const Pointer&) override;
  void OnTap(const Pointer&) override { Click(); }

  bool usable = true;
  std::string art;  // while it can be used
  Vec2 rest{1, 1};
  bool pressed = false;
};

// What every button and toggle also does, such as playing its click.
struct Buttons {
  std::function<void()> clicked;
};

class ToggleGroup;

// <toggle>, <check>, <tab> or a component: on or off. Shows its child "on" or "off" to match.
class Toggle : public Component, public TapHandler {
 public:
  Event<bool> onChange;
  bool IsOn() const { return isOn; }
  void SetOn(bool on);
  void SetOnSilently(bool on);
  bool usable = true;
  Ref<ToggleGroup> group;
  Ref<SceneObject> on, off, knob;
  OPTIONAL_FIELDS(isOn, usable, group, on, off, knob)

 private:
  friend class ToggleGroup;
  void OnCreate() override;
  void OnTap(const Pointer&) override;
  void Show(bool moving);
  bool isOn = false;
};

// At most one of its toggles is on, and one always is unless `allOff` allows none.
class ToggleGroup : public Component {
 public:
  bool allOff = false;
  OPTIONAL_FIELDS(allOff)

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles;
};

// <slider min="0" max="1"/>: a knob on a bar.
class Slider : public Component, public TapHandler, public DragHandler {
 public:
  Event<float> onChange;
  float Value() const { return value; }
  void SetValue(float value);
  float min = 0, max = 1;
  bool whole = false;
  Ref<Image> bar;
  Ref<SceneObject> knob;
  OPTIONAL_FIELDS(min, max, value, whole, bar, knob)

 private:
  void OnCreate() override { Show(); }
  void OnPress(const Pointer& p) override { Follow(p); }
  void OnDrag(const Pointer& p) override { Follow(p); }
  void Follow(const Pointer& pointer);
  void Show();
  float value = 0;
};
