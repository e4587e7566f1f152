#include "city/ShipController.h"

#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"
#include "city/MapAPIController.h"

void ShipController::Init() {
  auto& ship = OfPlayer<PlayersCity>().shipData;
  ShowOnly(ship && ship->isBuilt ? "body" : "wreck");
}

void ShipController::OnClickStructure() {
  Unbuilt("MapScreens.ShipPopup");
  ScreenFlow::Instance()->ShowPopup(EPopup::COMING_SOON);
}
