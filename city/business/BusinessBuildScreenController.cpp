/*
 * Lists the buildings of the opened business, one row each, with what they are, what they will be
 * and what the next level costs. The rows are made once in OnCreate. A tap goes straight to the
 * IslandBuilding; the row learns of the outcome through IslandUiManager's onUpdate and then fills
 * itself in afresh with SetInfoData.
 */
#include "city/business/BusinessBuildScreenController.h"

#include <algorithm>

#include "app/AbbrevationUtility.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/business/BuildingStars.h"
#include "city/business/IslandBuilding.h"
#include "city/business/IslandController.h"
#include "city/business/IslandUiManager.h"
#include "engine/template/Templates.h"

COMPONENT(BusinessBuildScreenController);
COMPONENT(BusinessUpgradeScript);

void BusinessBuildScreenController::OnCreate() {
  BtnExit->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
  auto business = MapAPIController::Instance()->CurOpenedBusinessData();
  // The exit button has its handler by now, so even a screen without a business can be left.
  if (!business) return;
  title->Set(NameOf(*business));
  for (auto& building : IslandController::Instance()->islands)
    Of<Templates>().Copy<BusinessUpgradeScript>(upgradePrefab, *parent)->Init(*building);
}

void BusinessBuildScreenController::ShowProgress() {
  BusinessUserData business = MapAPIController::Instance()->CurOpenedBusinessUserData();
  Txt_BusinessProgress->Set(ProgressOf(business));
  Slider_Business->SetFill(PartOf(business));
  auto& bank = OfPlayer<PlayersCity>().bankData;
  perHour->SetTerm("city.an-hour", {NumberText(bank ? bank->perHrEarn : 0)});
  businessEarnperHourText->SetTerm("city.an-hour", {NumberText(bank ? bank->nextPerHrEarn : 0)});
}

void BusinessUpgradeScript::Init(IslandBuilding& of) {
  building = &of;
  buildBtn->Get<Button>()->onClick += Handler(building.get(), &IslandBuilding::Upgrade);
  // The list may be open again while a building still grows.
  IslandUiManager::Instance()->onUpdate += {this, [this] {
                                              // A row that isn't on screen skips the update.
                                              if (IsActive()) SetInfoData();
                                            }};
  SetInfoData();
}

// Small ones come nearer, but less than they are smaller, and none leaves its row.
void BusinessUpgradeScript::Show(BuildingPicture& picture, int level) {
  static constexpr float scales[] = {33, 33, 28, 22, 20}, widest = 200;
  picture.Show(building->PictureOf(level));
  // The picture must be shown before this, as its width is that of the body just set. At level 3
  // the scale is 22: a picture 8 wide keeps it, one 10 wide gets 200 / 10 = 20. Levels must lie
  // within 0 to 4, the entries of scales.
  picture.Object().SetScale(std::min(scales[level], widest / picture.Width()));
}

void BusinessUpgradeScript::SetInfoData() {
  // Nothing to show without a building, be it that Init hasn't run or that the Ref is empty.
  if (!building) return;
  int level = building->Progress().curLevel;
  bool isComplete = building->IsComplete();
  ShowStars(upgrades, level);
  // What isn't built yet shows what it will be; what is complete, what it is.
  currentBuildObj->SetShown(!isComplete);
  intoImageObj->SetShown(!isComplete);
  Show(*currentBuild, level);
  // A complete building has no next level, and asking for one could run past the end of scales in
  // Show.
  Show(*nextBuild, isComplete ? level : level + 1);
  completeObj->SetShown(isComplete);
  buildBtn->Object().SetShown(!isComplete);
  buildBtn->Get<Button>()->SetUsable(!building->isBuilding);
  buildBtn->SetWaiting(building->isBuilding);
  // While it builds, the button keeps the art it had and shows that it is waiting; whether the
  // next level can be paid is looked at again afterwards.
  if (!building->isBuilding)
    buildBtn->Get<Image>()->SetArt(building->CanBePaid() ? "ui/button-go" : "ui/button-plain");
  UpgradeCostText->Set(AbbrevationUtility::AbbreviateNumber(building->Progress().bricksRequired));
}
