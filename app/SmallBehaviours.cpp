#include "app/SmallBehaviours.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/Scenes.h"
#include "base/Log.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/InputField.h"
#include "engine/ui/World.h"

COMPONENT(AutoRotate);
COMPONENT(RotateStars);
COMPONENT(Rotate);
COMPONENT(ParallexBackground);
COMPONENT(GreyOutButtons);
COMPONENT(VisibilityToggle);
COMPONENT(ScrollButton);
COMPONENT(UpdateDragSenstivity);
COMPONENT(GooglePlayScript);
COMPONENT(InterruptHandler);

void AutoRotate::OnBeat() {
  Object().SetRotation(std::fmod(Object().Rotation() + speed * float(Of<Stage>().BeatDelta()), 360.f));
}

void RotateStars::OnStart() {
  constexpr float kPaces[] = {-0.6f, -0.3f, 0.3f, 0.6f}, kLoaderPace = -6;
  speed = b_loader ? kLoaderPace : kPaces[Of<Random>().Below(4)];
}

void Rotate::OnBeat() {
  constexpr float kSpeed = 100;
  angle = std::fmod(angle + kSpeed * float(Of<Stage>().BeatDelta()), 360.f);
  Object().SetScale({rest.x * std::cos(angle * std::numbers::pi_v<float> / 180), rest.y});
}

void ParallexBackground::OnStart() {
  if (auto seen = Of<Stage>().Find<Camera>()) camera = &seen->Object();
  if (camera) lastPosition = camera->LocalPosition().x;
}

void ParallexBackground::OnLateFrame() {
  if (!camera) return;
  float moved = camera->LocalPosition().x - std::exchange(lastPosition, camera->LocalPosition().x);
  Object().SetPosition(Object().Position() + Vec2{moved * paraEffectMultiplier, 0});
}

void GreyOutButtons::Paint(Color color) {
  if (image) image->SetTint(color);
  if (text) text->SetTint(color);
}

void ScrollButton::OnFrame() {
  float position = float(RoundEven(list->Position(), 2));
  float end = direction == ScrollButtonDirection::LEFT ? 0 : 1;
  bool canMove = list->SeenPart() < 1 && position != end;
  if (canMove == usable) return;
  usable = canMove;
  if (auto face = Get<Image>()) face->SetOpacity(usable ? 1 : 0.35f);
  if (!usable) OnRelease({});
}

void ScrollButton::OnPress(const Pointer&) {
  if (usable) CallEvery(0, scrollFrequency, &ScrollButton::Step);
}

void ScrollButton::OnRelease(const Pointer&) {
  CancelCalls(&ScrollButton::Step);
}

void ScrollButton::Step() {
  float step = stepSize * float(RoundEven(list->SeenPart(), 2));
  float to = list->Position() + (direction == ScrollButtonDirection::LEFT ? -step : step);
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

void UpdateDragSenstivity::OnStart() {
  Get<InputField>()->onChange += Handler(this, &UpdateDragSenstivity::OnValueChanged);
}

void UpdateDragSenstivity::OnValueChanged(std::string value) {
  Log::Info("Input field Value{}", value);
}

void GooglePlayScript::SignInCallback(const std::optional<std::string>& userName) {
  Log::Info("{}", userName ? "Signed in!" : "Sign-in failed...");
  signInButtonText->Set(userName ? "Sign out" : "Sign in");
  authStatus->Set(userName ? "Signed in as: " + *userName : "Sign-in failed");
}

void InterruptHandler::OnPause(bool paused) {
  if (Of<Stage>().Scene().Name() != NameOf(EScene::Splash)) Set(paused);
}

void InterruptHandler::Set(bool paused) {
  if (std::exchange(mIsPaused, paused) != paused) OnApplicationPauseEvent(paused);
}
