/*
 * Draws what stands beside one building and decides what a tap there does. UpdateUI of
 * IslandUiManager calls Check_BtnState, so stars, price and buttons follow changes of mode, bricks
 * and level. The hammer and the info button are not shown together, yet share one handler: outside
 * quick-build mode it turns the mode on, inside it upgrades.
 */
#include "city/business/QuickBuildScript.h"

#include "app/AbbrevationUtility.h"
#include "city/business/BuildingStars.h"
#include "city/business/IslandBuilding.h"
#include "city/business/IslandUiManager.h"
#include "engine/template/Templates.h"

COMPONENT(QuickBuildScript);

void QuickBuildScript::Init(IslandBuilding& of) {
  building = &of;
  for (auto& button : {hammer, info}) button->onClick += Handler(this, &QuickBuildScript::BtnAct_QuickBuild);
}

void QuickBuildScript::Check_BtnState() {
  auto ui = IslandUiManager::Instance();
  // Uses shownLevel, not the fetched level, so the new star waits until the picture has changed.
  ShowStars(levelImages, building->shownLevel);
  completed->SetShown(building->shownLevel == kTopLevel);
  bool isOffered = ui->hasQuickBuild() && !building->IsComplete() && !building->isBuilding;
  hammer->Object().SetShown(isOffered && !ui->isQuickBuildMode);
  info->Object().SetShown(isOffered && ui->isQuickBuildMode);
  // One that can't be paid shows it, but can be tapped: then the player learns where bricks come from.
  const char* face = building->CanBePaid() ? "ui/button-calm" : "ui/button-plain";
  for (auto& button : {hammer, info}) button->Get<Image>()->SetArt(face);
  bricksText->Set(AbbrevationUtility::AbbreviateNumber(building->Progress().bricksRequired));
}

void QuickBuildScript::BtnAct_QuickBuild() {
  auto ui = IslandUiManager::Instance();
  if (!ui->isQuickBuildMode) return ui->ActiveQuickBuildMode(true);
  building->Upgrade();
}
