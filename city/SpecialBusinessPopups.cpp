/*
 * Sells the bank and the ship for bricks through one shared popup, whose `type` picks the price,
 * the test for being built and the request. A tap checks connection and purse, then waits for the
 * server; success closes the popup and starts the subclass's animation on the map, refusal frees
 * the button.
 */
#include "city/SpecialBusinessPopups.h"

#include "app/GameConfig.h"
#include "app/ScreenFlow.h"
#include "city/BankController.h"
#include "city/BuildingTutorial.h"
#include "city/City.h"
#include "city/MapAPIController.h"
#include "city/MapSceneController.h"
#include "city/raid/ShipController.h"
#include "engine/template/Templates.h"
#include "menu/InsufficientPopups.h"
#include "net/Purse.h"

COMPONENT(BuildBankPopup);
COMPONENT(BuildShipPopup);

void SpecialBusinessPopup::OnCreate() {
  brickValue->Set(std::to_string(bricksNeeded()));
  buildBtn->Get<Button>()->onClick += {this, &SpecialBusinessPopup::OnClickBuildButton};
  btnClose->onClick += {this, [] { ScreenFlow::Instance()->CloseCurrentscreen(); }};
  if (auto map = MapAPIController::Instance())
    map->onUpdateBankData += Handler(this, &SpecialBusinessPopup::OnCity);
}

// It may stand already: an answer was lost, or the player's other phone has built it.
void SpecialBusinessPopup::OnCity() {
  bool isBuilt = type == SpecialBusinessType::Bank ? City::HasBank() : City::CanRaidIsPossible();
  // CloseCurrentscreen takes no screen to close, so the popup must be active itself before it
  // calls that.
  if (isBuilt && IsActive()) ScreenFlow::Instance()->CloseCurrentscreen();
}

int SpecialBusinessPopup::bricksNeeded() const {
  auto& start = TheConfig().start;
  return type == SpecialBusinessType::Bank ? start.buildBankBricks : start.buildShipBricks;
}

void SpecialBusinessPopup::OnClickBuildButton() {
  // While an answer is awaited further taps do nothing, so the building isn't ordered twice.
  if (buildBtn->IsWaiting() || !BuildingTutorial::HasConnection()) return;
  if (!Of<Purse>().CanPay({.bricks = bricksNeeded()}))
    return InsufficientPopup::Show(InsufficientCurrencyType::Bricks, popuplistForInsufficient::build);
  buildBtn->SetWaiting(true);
  // The player may have closed the popup before the answer; the animation plays all the same. The
  // button stays waiting here, and OnEnable resets it at the next opening.
  HandlerOf<> built{this, [this] {
                      if (IsActive()) ScreenFlow::Instance()->CloseCurrentscreen();
                      OnBuilt();
                    }};
  HandlerOf<> refused{this, [this] { buildBtn->SetWaiting(false); }};
  MapAPIController::Instance()->BuildSpeicalBusinessAPI(type, built, refused);
}

void BuildBankPopup::OnBuilt() {
  MapSceneController::Instance()->bankController->PlayBankBuildingAnimation();
}

void BuildShipPopup::OnBuilt() {
  MapSceneController::Instance()->shipController->ClearGround();
}
