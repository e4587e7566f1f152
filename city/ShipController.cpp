/*
 * Shows the ship as wreck or body; whether raids are possible decides that, and also which popup a
 * tap opens.
 */
#include "city/ShipController.h"

#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/City.h"
#include "city/MapSceneController.h"

void ShipController::Init() {
  ShowOnly(City::CanRaidIsPossible() ? "body" : "wreck");
}

Routine ShipController::ClearGround() {
  MapSceneController::Instance()->LookAt(*this);
  co_await Seconds(1);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::GROUND_CLEARING_VFX);
  // Changed only after the second's wait, so the wreck is still there when the view turns to it.
  ShowOnly("body");
}

void ShipController::OnClickStructure() {
  if (!City::HasBank()) return;  // nobody raids before they can be raided
  ScreenFlow::Instance()->ShowScreen(City::CanRaidIsPossible() ? MapScreens::ShipPopup
                                                               : MapScreens::BuildShipPopup);
}
