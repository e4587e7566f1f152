/*
 * Shows one business on the map as ruin, plot, building site or finished building, and plays the
 * changes between them. Init takes the state from the player's progress and from what CityMoments
 * has still to show, and ShowState turns it into the visible part and the sign. ClearGround and
 * PlayRevealAnimation move the state on themselves and hold the map while they run. A tap opens
 * the business scene just while the business is being built.
 */
#include "city/BusinessController.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/BuildingTutorial.h"
#include "city/CityMoments.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {

constexpr int kSites = 3;  // pictures of a business while it grows
constexpr double kSignSprings = 0.4;

std::string PartFor(StructureState state, const BusinessUserData* progress) {
  if (state == StructureState::Finished || state == StructureState::Reveal) return "finished";
  if (state == StructureState::OpenForConstruction) return "plot";
  if (state != StructureState::UnderConstruction || !progress) return "ruin";
  int all = int(progress->allBuildingUserData.size()) * kTopLevel;
  // With 20 levels in all, 0 to 6 give site1, 7 to 13 site2 and 14 to 19 site3; at 20 the sum
  // would be 4, which min cuts to 3. max keeps a business without buildings from dividing by zero.
  return "site" + std::to_string(std::min(kSites, 1 + progress->Levels() * kSites / std::max(1, all)));
}

}  // namespace

StructureState BusinessController::StateOf(const BusinessData& business) {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  if (!progress || business.sequence > progress->curBusinessSequence) return StructureState::Unbuilt;
  auto& moments = OfPlayer<CityMoments>();
  auto built = progress->FindBusinessUserData(business.sequence);
  bool isStarted = built && built->IsUpgradeStarted();
  // An earlier business counts as done whatever its record says; the current one needs all its
  // upgrades done.
  if (business.sequence < progress->curBusinessSequence || (isStarted && built->IsAllUpgradeDone())) {
    auto shown = moments.needToDisplayRevealAnimation() ? moments.ShownBusiness() : nullptr;
    // At most one business is in Reveal. With curBusinessSequence 5 and business 3 the last one
    // revealed, business 4 gets Reveal and those before it are Finished.
    return shown && shown->sequence == business.sequence ? StructureState::Reveal : StructureState::Finished;
  }
  if (isStarted) return StructureState::UnderConstruction;
  // The current plot stays in ruins until its clearing has been watched; Cleared() then makes this
  // comparison fail.
  return moments.needToClearGroundForBusinessSequence() == business.sequence
             ? StructureState::Unbuilt
             : StructureState::OpenForConstruction;
}

void BusinessController::Init(const BusinessData& business) {
  businessData = business;
  state = StateOf(business);
  ShowState();
}

void BusinessController::ShowState() {
  auto& city = OfPlayer<PlayersCity>().mapUserData;
  auto progress = city ? city->FindBusinessUserData(businessData.sequence) : nullptr;
  ShowOnly(PartFor(state, progress));
  // Ruins carry no sign, so everything below may rely on PutSign.
  if (state == StructureState::Unbuilt) return;
  SceneObject& sign = PutSign();
  sign.FindBelow("boardTitle")->Get<Text>()->Set(NameOf(businessData));
  if (state == StructureState::UnderConstruction && progress) SayProgress(sign, *progress);
  if (IsBeingBuilt()) {
    SceneObject& info = *sign.FindBelow("info");
    info.Show();
    info.Get<Button>()->onClick +=
        {this, [] { ScreenFlow::Instance()->ShowScreen(MapScreens::BusinessInfo); }};
  }
  // Kept for PlayRevealAnimation, which hands them to the base class.
  if (state == StructureState::Reveal) clouds = &PutEffect("RevealClouds");
}

void BusinessController::SayProgress(SceneObject& sign, const BusinessUserData& business) {
  SceneObject& progress = *sign.FindBelow("progress");
  progress.Show();
  progress.GetBelow<Text>()->Set(ProgressOf(business));
  progress.FindBelow("filling")->Get<Image>()->SetFill(PartOf(business));
}

void BusinessController::OnClickStructure() {
  if (IsBeingBuilt()) LoadScene();
}

Routine BusinessController::ClearGround() {
  auto map = MapSceneController::Instance();
  // Held in a local of the routine, so the hold lasts until the routine ends, whichever way it
  // leaves.
  auto held = map->Hold();
  co_await map->LookAt(*this);
  state = StructureState::ClearGround;
  co_await PlayGroundClearAnimation("ruin", "plot");
  state = StructureState::OpenForConstruction;
  OfPlayer<CityMoments>().Cleared();
  ShowState();
  // The sign is put by ShowState, so this has to come after it.
  ScaleTo(*Object().Parent()->Find("StructureSign(Clone)"), 0, kSignSprings).With(Ease::OutBack).From();
  co_await Seconds(kSignSprings);
}

Routine BusinessController::PlayRevealAnimation() {
  auto map = MapSceneController::Instance();
  auto held = map->Hold();
  co_await map->LookAt(*this);
  co_await StructureController::PlayRevealAnimation(clouds);
  state = StructureState::Finished;
  auto cities = MapAPIController::Instance();
  auto city = cities->CurOpenedCityData();
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  // In a city that the player has already moved on from, the completion screen takes over and
  // Revealed() is not called here, so the reveal stays due.
  if (progress && city->sequence < progress->curCitySequence) {
    ScreenFlow::Instance()->ShowScreen(MapScreens::CityCompletionScreen);
    co_return;
  }
  OfPlayer<CityMoments>().Revealed();
  cities->SaveCurrentlyOpenedData(cities->CurBusinessData());
}

void BusinessController::LoadScene() {
  // HasConnection tells the player about a missing connection itself, so a plain return is enough.
  if (!BuildingTutorial::HasConnection()) return;
  MapDownloadController::Instance()->LoadBusinessScene();
  auto sounds = SoundManager::Instance();
  sounds->StopBackgroundMusic();
  sounds->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX);
}
