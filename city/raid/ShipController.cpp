/*
 * Shows the ship as a wreck or whole, plays the looping sound of the harbour, and opens the screen
 * for raids or for the repair on a tap. Init chooses the look from the raid and tutorial state.
 * The two routines animate the repair and the arrival by sea, and both hold the map meanwhile.
 */
#include "city/raid/ShipController.h"

#include "app/FtueFSM.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/City.h"
#include "city/MapAPIController.h"
#include "city/MapSceneController.h"

namespace {

constexpr Vec2 unlockedPosition{16, -3};  // far out, from its place in the harbour
constexpr double kSails = 3, kHorn = 1.5;
constexpr EAudioSource kSea = EAudioSource::AUDIO_SOURCE_SFX3;

}  // namespace

void ShipController::Init() {
  // An arrival that is still due goes before "body", or the ship would lie in the harbour before
  // it has sailed in.
  ShowOnly(IsExpected() ? "" : City::CanRaidIsPossible() ? "body" : "wreck");
  PlaySea();
}

bool ShipController::IsExpected() const {
  return !hasComeIn && City::CanRaidIsPossible() && FtueFSM::IsCurrentState(eFTUEState::RaidFTUEState);
}

// Waves and ropes; the sounds of the town once the player builds there.
void ShipController::PlaySea() {
  if (FtueFSM::CurrentState() < eFTUEState::RaidFTUEState) return;
  auto business = MapAPIController::Instance()->GetCurOrMaxBusinessUserData();
  // A missing business record counts as a town too, but only once the tutorial is past its first
  // building.
  bool isTown =
      FtueFSM::CurrentState() > eFTUEState::BuildFirstBuilding && (!business || business->IsUpgradeStarted());
  auto sound = isTown ? EGameSfx::CITY_LANDSCAPE : EGameSfx::SHIP_STATIONARY_IDLE_STATE;
  SoundManager::Instance()->PlaySfxLoop(kSea, sound);
}

void ShipController::OnDestroy() {
  // The loop would otherwise play on without the ship. The sound manager may already be gone here.
  if (auto sounds = SoundManager::Instance()) sounds->StopSfxSound(kSea, true);
}

Routine ShipController::ClearGround() {
  auto map = MapSceneController::Instance();
  auto held = map->Hold();
  co_await map->LookAt(*this);
  co_await PlayGroundClearAnimation("wreck", "body");
}

Routine ShipController::PlayUnlockShipAnimation() {
  auto map = MapSceneController::Instance();
  auto held = map->Hold();
  // From here on IsExpected is false, so a later Init shows the ship in its place.
  hasComeIn = true;
  ShowOnly("body");
  // The harbour is read before the ship is moved out by (16, -3), because it is where the ship
  // must end.
  Vec2 harbour = Object().Position();
  Object().SetPosition(harbour + unlockedPosition);
  MoveTo(Object(), harbour, kSails).With(Ease::OutSine);
  co_await Seconds(kHorn);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::SHIP_INTRODUCATION);
  // The move isn't awaited itself: 1.5 seconds before the horn and 3 - 1.5 after it add up to its
  // 3 seconds, so the map turns to the ship as it arrives.
  co_await Seconds(kSails - kHorn);
  co_await map->LookAt(*this);
}

void ShipController::OnClickStructure() {
  if (!City::HasBank()) return;  // nobody raids before they can be raided
  ScreenFlow::Instance()->ShowScreen(City::CanRaidIsPossible() ? MapScreens::ShipPopup
                                                               : MapScreens::BuildShipPopup);
}
