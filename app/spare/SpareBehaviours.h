#pragma once

#include "app/SmallBehaviours.h"
#include "engine/core/Singleton.h"

// A star that drifts: each at another pace, some the other way round. One that shows that something loads
// keeps to its pace.
class RotateStars : public AutoRotate {
 public:
  bool b_loader = false;
  OPTIONAL_FIELDS(b_loader)

 private:
  void OnStart() override;
};

// Turns about its upright axis, as a coin that stands on its edge.
class Rotate : public Component {
 private:
  void OnStart() override { rest = Object().Scale(); }
  void OnBeat() override;
  Vec2 rest;
  float angle = 0;  // degrees
};

// Moves with the camera, but less, so that it seems far away.
class ParallexBackground : public Component {
 public:
  float paraEffectMultiplier = 0.5f;
  OPTIONAL_FIELDS(paraEffectMultiplier)

 private:
  void OnStart() override;
  void OnLateFrame() override;
  Ref<SceneObject> camera;
  float lastPosition = 0;
};

// Shows a button as one that can't be used now, though it can still be tapped.
class GreyOutButtons : public Component {
 public:
  void ChangeColor() { Paint(targetColor); }
  void ResetColor() { Paint(defaultColor); }
  Ref<Image> image;
  Ref<Text> text;
  Color targetColor = Color::Hex(0x8A8A9A), defaultColor;
  OPTIONAL_FIELDS(image, text, targetColor, defaultColor)

 private:
  void Paint(Color color);
};

// Writes into the log what is typed into the field beside it, to try out how fast a drag should be.
class UpdateDragSenstivity : public Component {
 private:
  void OnStart() override;
  void OnValueChanged(std::string value);
};

// Tells whether the player is known to the phone's own games service.
class GooglePlayScript : public Component {
 public:
  // The player's name there; none when the sign-in failed.
  void SignInCallback(const std::optional<std::string>& userName);
  Ref<Text> signInButtonText, authStatus;
  TEMPLATE_FIELDS(signInButtonText, authStatus)
};

// Whether the app is in front, for features that stop something meanwhile.
class InterruptHandler : public WholeRun<InterruptHandler> {
 public:
  bool IsPaused() const { return mIsPaused; }
  Event<bool> OnApplicationPauseEvent;

 private:
  void OnPause(bool paused) override;
  void OnFocus(bool focused) override { Set(!focused); }
  void Set(bool paused);
  bool mIsPaused = false;
};
