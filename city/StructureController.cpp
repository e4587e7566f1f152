/*
 * Gives the structures of the city their shared behaviour: taps, named parts, signs and effects,
 * and the animations of clearing and revealing. Taps are gathered by a handler on the parent
 * object, where signs and effects are put as well, and reach the subclass through
 * OnClickStructure. The animations are routines that spread their steps over time and remove the
 * effects they brought.
 */
#include "city/StructureController.h"

#include <cmath>

#include "app/SoundManager.h"
#include "city/StructureEventHandler.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Particles.h"
#include "engine/ui/Visual.h"

namespace {

constexpr float AXE_ANIMATION_SPEED = 8;     // units of the world a second
constexpr double REVEAL_ANIMATION_TIME = 5;  // seconds
constexpr double kAxeLeaves = 2, kDustSettles = 4;
// Where the axe goes: over all of a structure's plot and back.
constexpr Vec2 kCorners[] = {{-2.6f, -0.9f}, {-1.8f, 0.9f}, {-1, -1},     {-0.2f, 1}, {0.6f, -1},
                             {1.4f, 0.9f},   {2.2f, -0.9f}, {2.6f, 0.4f}, {0, -1.5f}};

void StopEmitting(SceneObject& effect) {
  for (auto& particles : effect.AllBelow<Particles>(Look::Shown)) particles->Stop();
}

}  // namespace

// All its parts answer as one: a finger may come down on the bank and leave from its pig, which hops.
void StructureController::OnCreate() {
  Object().Parent()->Add<StructureEventHandler>().onClickStructure +=
      Handler(this, &StructureController::OnTap);
}

void StructureController::LetTap(SceneObject& part) {
  // The handler made only the images present at its creation tappable; whatever comes later has to
  // be passed through here.
  part.GetAbove<StructureEventHandler>()->LetTap(part);
}

// It answers to the finger also where there is nothing to open.
void StructureController::OnTap() {
  constexpr float kBy = 0.05f;
  // A tap during the hop doesn't start another on top of it, but still counts as a click.
  if (spring.IsDone()) spring = PunchScale(Object(), kBy, 0.35, 2);
  OnClickStructure();
}

SceneObject& StructureController::Part(const std::string& name) const {
  SceneObject* part = Object().Find(name);
  // A missing part is made empty under that name, so callers always get an object and the next
  // search finds it.
  return part ? *part : *SceneObject::Make(Object(), name);
}

void StructureController::ShowOnly(std::string_view part) {
  // A name that no child bears hides them all.
  for (auto& child : Object().Children()) child->SetShown(child->Name() == part);
}

SceneObject& StructureController::PutSign() {
  SceneObject& sign = PutEffect("StructureSign");
  LetTap(sign);
  return sign;
}

SceneObject& StructureController::PutEffect(std::string_view name) const {
  return *Of<Templates>().Copy(name, *Object().Parent());
}

Tween StructureController::FadeTileMaps(SceneObject& part, bool active, double duration) {
  Fader& fader = part.Get<Fader>() ? *part.Get<Fader>() : part.Add<Fader>();
  part.Show();
  fader.SetOpacity(active ? 0 : 1);
  // `part` and `fader` are held by reference and must outlive the fade. Opacity returns to 1 even
  // for a hidden part, so that it is fully visible when shown again.
  return FadeTo(fader, active ? 1 : 0, duration).OnDone([&part, &fader, active] {
    part.SetShown(active);
    fader.SetOpacity(1);
  });
}

// The names come by value because `ground` is still needed after the first wait, when a caller's
// string could be gone.
Routine StructureController::PlayGroundClearAnimation(std::string rubble, std::string ground) {
  constexpr int kShakes = 12;
  auto sounds = SoundManager::Instance();
  sounds->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::GROUND_CLEARING_VFX);
  SceneObject &dust = PutEffect("DustAnimation"), &axe = PutEffect("AxeAnimation");
  axe.SetPosition(kCorners[0]);
  Sequence walk(axe);
  double time = 0;
  // Runs one step past the last corner, and the remainder leads back to the first. The first leg
  // is about 1.97 units and takes 0.25 seconds at speed 8; the whole round takes about 2.45.
  for (size_t i = 1; i <= std::size(kCorners); ++i) {
    Vec2 to = kCorners[i % std::size(kCorners)], way = to - kCorners[i - 1];
    double leg = std::hypot(way.x, way.y) / AXE_ANIMATION_SPEED;
    walk.Then(MoveTo(axe, to, leg));
    time += leg;
  }
  SceneObject& old = Part(rubble);
  // The old part shakes and fades during the first half of the round, the new one comes up during
  // the second.
  PunchPosition(old, {0.1f, 0}, time / 2, kShakes);
  FadeTileMaps(old, false, time / 2).With(Ease::InQuad);
  co_await Seconds(time / 2);
  FadeTileMaps(Part(ground), true, time / 2);
  co_await Seconds(time / 2);
  sounds->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX1, true);
  // Emission stops first and the objects go seconds later, which leaves particles already in the
  // air time to vanish.
  StopEmitting(dust);
  StopEmitting(axe);
  FadeTo(axe.Add<Fader>(), 0, 1);
  axe.Destroy(kAxeLeaves);
  dust.Destroy(kDustSettles);
}

Routine StructureController::PlayRevealAnimation(Ref<SceneObject> clouds) {
  SceneObject& party = PutEffect("RevealAnimation");
  PlaySound(EGameSfx::BUSINESS_COMPLETE_ON_MAP);
  if (clouds) {
    clouds->SetLast();  // the party waits behind them
    clouds->Get<Animator>()->SetTrigger("Part");
  }
  co_await Seconds(REVEAL_ANIMATION_TIME);
  // Tested again, since the clouds may have been destroyed during the wait.
  if (clouds) clouds->Destroy();
  StopEmitting(party);
  party.Destroy(kDustSettles);
}

SceneObject* CopyStructure(SceneObject& city, std::string_view place, const std::string& key) {
  SceneObject* where = city.Find(place);
  return where ? Of<Templates>().Copy(key, *where) : nullptr;
}
