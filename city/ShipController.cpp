#include "city/ShipController.h"

#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/MapAPIController.h"
#include "city/MapSceneController.h"

void ShipController::Init() {
  auto& ship = OfPlayer<PlayersCity>().shipData;
  ShowOnly(ship && ship->isBuilt ? "body" : "wreck");
}

Routine ShipController::ClearGround() {
  MapSceneController::Instance()->LookAt(*this);
  co_await Seconds(1);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::GROUND_CLEARING_VFX);
  ShowOnly("body");
}

void ShipController::OnClickStructure() {
  auto& player = OfPlayer<PlayersCity>();
  if (!player.bankData || !player.bankData->isBuilt) return;  // nobody raids before they can be raided
  bool isBuilt = player.shipData && player.shipData->isBuilt;
  ScreenFlow::Instance()->ShowScreen(isBuilt ? MapScreens::ShipPopup : MapScreens::BuildShipPopup);
}
