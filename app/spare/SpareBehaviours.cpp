/*
 * Small behaviours that work apart from each other. Those that move something note their starting
 * values in OnStart and work from them on later beats or frames. InterruptHandler brings pause and
 * focus changes together in one flag, so its listeners hear of changes alone.
 */
#include "app/spare/SpareBehaviours.h"

#include <cmath>
#include <numbers>

#include "app/Scenes.h"
#include "base/Log.h"
#include "base/Random.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/InputField.h"
#include "engine/ui/World.h"

COMPONENT(RotateStars);
COMPONENT(Rotate);
COMPONENT(ParallexBackground);
COMPONENT(GreyOutButtons);
COMPONENT(UpdateDragSenstivity);
COMPONENT(GooglePlayScript);
COMPONENT(InterruptHandler);

void RotateStars::OnStart() {
  constexpr float kPaces[] = {-0.6f, -0.3f, 0.3f, 0.6f}, kLoaderPace = -6;
  speed = b_loader ? kLoaderPace : kPaces[Of<Random>().Below(4)];
}

void Rotate::OnBeat() {
  constexpr float kSpeed = 100;
  angle = std::fmod(angle + kSpeed * float(Of<Stage>().BeatDelta()), 360.f);
  // The cosine squeezes the width: half at 60 degrees, nothing at 90, mirrored at 180. It starts
  // from the scale at rest, so errors don't add up.
  Object().SetScale({rest.x * std::cos(angle * std::numbers::pi_v<float> / 180), rest.y});
}

void ParallexBackground::OnStart() {
  if (auto seen = Of<Stage>().Find<Camera>()) camera = &seen->Object();
  if (camera) lastPosition = camera->LocalPosition().x;
}

void ParallexBackground::OnLateFrame() {
  if (!camera) return;
  // The exchange stores the new position as it hands back the old. With a multiplier of 0.5, a
  // camera step of 10 moves the object by 5.
  float moved = camera->LocalPosition().x - std::exchange(lastPosition, camera->LocalPosition().x);
  Object().SetPosition(Object().Position() + Vec2{moved * paraEffectMultiplier, 0});
}

void GreyOutButtons::Paint(Color color) {
  if (image) image->SetTint(color);
  if (text) text->SetTint(color);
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
  // One interruption can bring both a pause and a loss of focus; the second finds the flag already
  // set and isn't passed on.
  if (std::exchange(mIsPaused, paused) != paused) OnApplicationPauseEvent(paused);
}
