#pragma once

#include "engine/core/Component.h"

// A phone's own keyboard. It hides the lower part of the screen while somebody types, so what is typed into
// moves up with its scene as far as needed.
class PhoneKeyboard {
 public:
  PhoneKeyboard();
  float height = 0;  // while it is there; desktops have none
  float HiddenHeight() const;

 private:
  void Lift();
  float HeightFor(SceneObject& typed) const;

  Ref<SceneObject> scene;  // the one that stands above its place, and by how much
  float lifted = 0;
};

// All of its object moves up with what is typed into there, as the button that sends it does.
class TypedTogether : public Component {};

// Gets lower instead, so that all of its object stays in sight.
class AboveKeyboard : public Component {
 private:
  void OnFrame() override;
};
