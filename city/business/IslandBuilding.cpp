/*
 * Raises one building by a level: a few checks, a request to the server, then an animation in
 * whose middle the new picture appears. progress is the record last fetched and shownLevel is what
 * the player sees, so the two differ between the answer and the change of pictures. isBuilding
 * goes on before the request and off on a refusal or at the animation's end, and keeps a second
 * upgrade out meanwhile.
 */
#include "city/business/IslandBuilding.h"

#include <fmt/format.h>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/SoundManager.h"
#include "city/BuildingTutorial.h"
#include "city/MapAPIController.h"
#include "city/StructureEventHandler.h"
#include "city/business/IslandController.h"
#include "city/business/IslandUiManager.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/InsufficientPopups.h"
#include "net/Purse.h"

COMPONENT(IslandBuilding);

namespace {

constexpr double ANIMATION_START_DELAY = 1.5, SCALE_ANIMATION_DURATION = 0.25;
constexpr double kStarLands = 1.5;

}  // namespace

void IslandBuilding::OnCreate() {
  // A tap on the building itself does the same as one on the business button.
  Object().Add<StructureEventHandler>().onClickStructure +=
      {this, [] { IslandUiManager::Instance()->OnClickBusinessButton(); }};
}

void IslandBuilding::Init(int buildingSequence) {
  sequence = buildingSequence;
  Refresh();
}

void IslandBuilding::Refresh() {
  FetchData();
  ShowLevel();
}

void IslandBuilding::FetchData() {
  BusinessUserData business = MapAPIController::Instance()->CurOpenedBusinessUserData();
  // If there is no record for this sequence, the progress known so far stays.
  if (auto known = business.FindBuildingUserData(sequence)) progress = *known;
}

std::string IslandBuilding::PictureOf(int level) const {
  return IslandController::Instance()->PictureOf(sequence, level);
}

void IslandBuilding::ShowLevel() {
  shownLevel = progress.curLevel;
  picture->Show(PictureOf(shownLevel));
}

bool IslandBuilding::CanBePaid() const {
  return Of<Purse>().CanPay({.bricks = progress.bricksRequired});
}

void IslandBuilding::SetBuilding(bool on) {
  isBuilding = on;
  IslandUiManager::Instance()->UpdateUI();
}

void IslandBuilding::Upgrade() {
  if (isBuilding || IsComplete()) return;
  if (!BuildingTutorial::HasConnection()) return;
  if (!CanBePaid())
    return InsufficientPopup::Show(InsufficientCurrencyType::Bricks, popuplistForInsufficient::build);
  // The flag is on before the request leaves, so another tap can't ask for the same level twice
  // while the answer is awaited.
  SetBuilding(true);
  MapAPIController::Instance()->UpgradeBuidlingAPI(progress,
                                                   Handler(this, &IslandBuilding::OnUpgradedBuilding),
                                                   Handler(this, &IslandBuilding::OnRefused));
}

void IslandBuilding::OnRefused() {
  // Cleared directly, not through SetBuilding: ShowBuildings passes over a building whose flag is
  // on, and it calls UpdateUI itself.
  isBuilding = false;
  IslandUiManager::Instance()->ShowBuildings();
}

void IslandBuilding::OnUpgradedBuilding() {
  // The price is read before FetchData, which replaces progress with the record that holds after
  // the upgrade.
  int paid = progress.bricksRequired;
  FetchData();
  IslandUiManager::Instance()->OnUpgradedBuilding();
  SendAnalyticEvents(paid);
  PlayBuildingUpgradeAnimation();
}

// Dust and hammering; then it springs up, in the place of what stood there.
Routine IslandBuilding::PlayBuildingUpgradeAnimation() {
  PlaySound(EGameSfx::BUSINESS_BUILD_SFX);
  for (auto& effect : {particleParent, burst}) effect->Hide();
  particleParent->Show();  // begins anew
  co_await Seconds(ANIMATION_START_DELAY);
  ScaleTo(picture->Object(), 0, SCALE_ANIMATION_DURATION).With(Ease::InBack);
  co_await Seconds(SCALE_ANIMATION_DURATION);
  // The picture changes while it is scaled to nothing, 1.5 + 0.25 = 1.75 seconds after the start.
  // The flag falls another 1.5 seconds later, at 3.25.
  ShowLevel();
  IslandUiManager::Instance()->UpdateUI();
  ScaleTo(picture->Object(), 1, SCALE_ANIMATION_DURATION).With(Ease::OutBack);
  burst->Show();
  FlyStar();
  co_await Seconds(kStarLands);
  // This must come before the check below, which gives up as long as any building has its flag on.
  SetBuilding(false);
  IslandUiManager::Instance()->CheckIfAllBuildingUpgradeCompleted();
}

void IslandBuilding::FlyStar() {
  // The flight starts from a place on the screen, so the world position goes through the island's
  // camera first.
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      {.type = EItemCollectAnimation::Stars,
       .amount = 1,
       .origin = IslandController::Instance()->PlaceOnScreen(particleParent->WorldPosition())});
}

// The level in the key counts the one that comes next.
void IslandBuilding::SendAnalyticEvents(int paid) const {
  auto business = MapAPIController::Instance()->CurOpenedBusinessData();
  auto building = business ? business->FindBuildingData(sequence) : nullptr;
  if (!building) return;
  constexpr auto event = ANALYTIC_EVENTS::business_building_metagame;
  FirebaseAnalyticEvents::LogEvent(
      event, fmt::format("{}_l{}_{}", business->name, progress.curLevel + 1, building->name));
  if (progress.curLevel + 1 >= kTopLevel)
    FirebaseAnalyticEvents::LogEvent(event, fmt::format("{}_{}", business->name, building->name));
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::bricks_spend, business->name, paid);
}
