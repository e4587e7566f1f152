/*
 * Keeps the city button current while it is enabled. Show runs at once and then at the kLooksEvery
 * interval, reading profile, bank and map data afresh, so no other code has to tell the button of
 * a change. The picture is the one thing remembered between rounds, so that it is asked for again
 * just when the business changes or the button is enabled anew.
 */
#include "city/BuildButtonHandler.h"

#include "app/OfPlayer.h"
#include "city/City.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/business/CityBuildButtonDownloader.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(BuildButtonHandler);

namespace {

constexpr double kLooksEvery = 1;
constexpr const char* bankIcon = "icons/bank";

// Repairing and collecting share one point, so the result runs from 0 to 4. With energy, a full
// shield, no affordable unit and coins in the bank it is 2: raid and collect. A null business or a
// missing bank adds nothing.
int ReasonsToGo(const BusinessUserData* business) {
  auto& profile = ThePlayer();
  auto& bank = OfPlayer<PlayersCity>().bankData;
  bool hasEnergy = profile.energies > 0;
  bool canHire = hasEnergy && bank && bank->currentShield < bank->maxShield;
  bool canRaid = hasEnergy;
  bool canBuild = business && business->GetTotalUpgradebleUnit(profile.bricks) > 0;
  bool canRepair = bank && bank->damagePercentage > 0 && profile.coins >= bank->repairCoin;
  bool canCollect = hasEnergy && bank && bank->balance > 0;
  return canHire + canRaid + canBuild + (canRepair || canCollect);
}

}  // namespace

void BuildButtonHandler::OnEnable() {
  pictured = -1;  // one that couldn't be fetched is asked for again
  Show();
  CallEvery(kLooksEvery, kLooksEvery, &BuildButtonHandler::Show);
}

void BuildButtonHandler::OnDisable() {
  CancelCalls(&BuildButtonHandler::Show);
}

void BuildButtonHandler::Show() {
  auto mine = MapAPIController::Instance()->GetCurOrMaxBusinessUserData();
  int reasons = ReasonsToGo(mine);
  Obj_Notification->SetShown(reasons > 0);
  Text_Count->Set(std::to_string(reasons));
  buildBtnGlowEffect->SetShown(reasons > 0);

  // Before there is a bank, that is what the player builds.
  if (mine) ShowPicture(City::HasBank() ? mine->sequence : 0);
  business->SetShown(mine && !mine->allBuildingUserData.empty());
  // Without data the object has just been hidden, so mine is not null below.
  if (!business->IsShown()) return;
  progress->SetFill(PartOf(*mine));
  progressText->Set(ProgressOf(*mine));
}

void BuildButtonHandler::ShowPicture(int businessSequence) {
  // exchange stores the new number and returns the old one, so an unchanged picture ends here.
  if (std::exchange(pictured, businessSequence) == businessSequence) return;
  if (businessSequence == 0) return imgCityBuild->SetArt(bankIcon);
  CityBuildButtonDownloader::DownloadCityBuildImage(businessSequence - 1, *imgCityBuild);
}
