/*
 * Waits for the city's pictures, copies the city's template into the grid, puts businesses, bank
 * and ship on it, and then lets one endless routine play what is new, a single thing per turn. A
 * shared lock keeps that routine and the player's taps apart: while it stands, a blocker lies over
 * the map and IsLookedAt is false. A tap on the blocker raises the stage's pace, and OnFrame
 * brings it back after a short pause. Within CreateMap the structures come before OpenPlanned and
 * PlayMoments, since both use their controllers.
 */
#include "city/MapSceneController.h"

#include "app/FtueFSM.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/OfPlayer.h"
#include "app/RefuseBackKey.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "app/TutorialProgress.h"
#include "base/Text.h"
#include "city/BankController.h"
#include "city/BusinessController.h"
#include "city/City.h"
#include "city/CityMoments.h"
#include "city/CityPlans.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/raid/RaidAlert.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/ShipController.h"
#include "city/tilemap/CityClouds.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "menu/Promotion.h"

COMPONENT(MapSceneController);

namespace {

constexpr float kCityWidth = 27, kCityHeight = 48;  // of every city's picture, in units of the world
constexpr float kWholeCity = kCityHeight / 2;
constexpr float kNear = 14;            // how a single structure is looked at
constexpr double kComesInSight = 1.3;  // seconds
constexpr double kHurried = 5;         // times as fast
constexpr double kBreath = 0.5;        // seconds at most between two things that play

}  // namespace

void MapSceneController::OnStart() {
  Settings::PlayMusic();
  auto header = GenericEconomyHeaderController::Instance();
  header->SetHUD(VisiblityType::NoSetting);
  header->StandInMiddle();
  // Further taps set the same pace again, they don't add up.
  raycastBlockerCanvas->onClick += {this, [] { Of<Stage>().pace = kHurried; }};
  // The player may have been elsewhere for long.
  MapAPIController::Instance()->FetchAllSpecialBusinessData();
  RaidRequests::Instance()->GetRaidLog();
  MapDownloadController::Instance()->WaitTillNoPendingDownload([map = Ref(this)] {
    // The player can leave before the downloads end, so the callback does nothing once the map is
    // gone.
    if (map) map->CreateMap();
  });
}

void MapSceneController::CreateMap() {
  auto map = MapAPIController::Instance();
  // Comes before the keys and data of the opened city are asked for below, as they tell what was
  // saved here.
  map->SaveCurrentlyOpenedData(OfPlayer<CityMoments>().ShownBusiness());
  SceneObject* city = Of<Templates>().Copy(MapDownloadController::Instance()->CurOpenedCityKey(), *mapGrid);
  // Without the city's template nothing can be placed: the player goes back to the menu, and
  // neither camera nor routine is set up.
  if (!city) return OnClickBack();
  CreateAllBusinesses(*city);
  auto downloads = MapDownloadController::Instance();
  // PutStructure can give nothing, so the controllers are tested here and wherever they are used
  // later.
  bankController = PutStructure<BankController>(*city, "bank", downloads->CurOpenedBankKey());
  if (bankController) bankController->Init();
  shipController = PutStructure<ShipController>(*city, "ship", MapDownloadController::SHIP_ADDRESSABLE_ID);
  if (shipController) shipController->Init();
  clouds = city->GetBelow<CityClouds>();
  if (clouds) clouds->Cover(map->CurOpenedCityData()->businesses, OfPlayer<CityMoments>().SeenBusiness());
  touchGestureControllerRef->SetCameraParameters(kCityWidth, kCityHeight, kCityHeight, kWholeCity, {});
  OfPlayer<Promotion>().cityVisited = true;
  // A popup or screen that opens here makes IsLookedAt false, so the news waits until the player
  // is back on the map.
  OpenPlanned();
  PlayMoments();
}

bool MapSceneController::IsLookedAt() const {
  auto flow = ScreenFlow::Instance();
  return !IsHeld() && !SceneTransition::Instance()->IsCovering() && !flow->IsPopActive() &&
         flow->IsOn(MapScreens::MainMapScreen);
}

// The first branch that applies wins, so their order is their precedence. Nothing is queued: every
// turn reads the conditions anew. If a business is to be revealed and a raid alert is due as well,
// the reveal plays first and the alert gets a later turn.
Routine MapSceneController::PlayMoments() {
  auto& moments = OfPlayer<CityMoments>();
  // Read once per visit. The exchange below clears this copy, so the screen comes up once even if
  // the player's own flag stays set.
  bool hasNews = OfPlayer<TutorialProgress>().isNewFtueMig;
  while (true) {
    co_await Until([this] { return IsLookedAt(); });
    // Looked up in each turn, because the server's answer may come while the routine already runs.
    auto& bank = OfPlayer<PlayersCity>().bankData;
    bool isToBeBuilt = bank && !bank->isBuilt;  // known only once the server has told
    if (std::exchange(hasNews, false))
      ScreenFlow::Instance()->ShowScreen(MapScreens::MigrationMapIntroduce);
    else if (finishedBusiness && finishedBusiness->IsToBeRevealed())
      co_await finishedBusiness->PlayRevealAnimation();
    else if (isToBeBuilt && moments.needToGreet())
      co_await GreetNewcomer();
    else if (isToBeBuilt && bankController && !bankController->IsDisplayedClearGroundAnimation)
      co_await bankController->ClearGround();
    else if (shipController && shipController->IsExpected())
      co_await shipController->PlayUnlockShipAnimation();
    else if (City::HasBank() && moments.needToDisplayAnimationForNewCity())
      ScreenFlow::Instance()->ShowScreen(MapScreens::CityIntroductionScreen);
    else if (RaidAlert::IsDue())
      ScreenFlow::Instance()->ShowScreen(MapScreens::RaidAlert);
    else if (City::HasBank() && FtueFSM::CurrentState() >= eFTUEState::BuildFirstBuilding &&
             curBusinessController && curBusinessController->IsToBeCleared()) {
      co_await curBusinessController->ClearGround();
      PartClouds();
    }
  }
}

// They see their city first.
Routine MapSceneController::GreetNewcomer() {
  // Keeps taps away while they look. It has to be dropped before the wait below: IsLookedAt is
  // false as long as a lock stands, so the routine would wait for itself.
  auto looksAround = Hold();
  co_await Seconds(kComesInSight);
  looksAround.reset();
  ScreenFlow::Instance()->ShowPopup(EPopup::INTRODUCE_CITY);
  co_await Until([this] { return IsLookedAt(); });
  // Noted only when the map is in sight again; a greeting that is still open doesn't count yet.
  OfPlayer<CityMoments>().Greeted();
}

// With that business the plot after the next one comes in sight. Nobody has to wait for it.
Routine MapSceneController::PartClouds() {
  auto business = MapAPIController::Instance()->CurBusinessData();
  // Leaves before the view moves, so the player's own zoom stays when no clouds are due.
  if (!business || !clouds || !clouds->AreDue(business->sequence)) co_return;
  LookAtAll();
  co_await Seconds(kComesInSight);
  clouds->PartFor(business->sequence);
}

void MapSceneController::OpenPlanned() {
  // Taking the plan empties it, so a second call opens nothing.
  auto option = std::exchange(OfPlayer<CityPlans>().option, {});
  // Who wants to raid builds a bank first.
  bool isAtBank =
      option == Options::BankCollection || (option == Options::RaidNeighbours && !City::HasBank());
  if (isAtBank && bankController) return bankController->OnClickStructure();
  if (option == Options::RaidNeighbours && shipController) shipController->OnClickStructure();
}

void MapSceneController::CreateAllBusinesses(SceneObject& city) {
  auto map = MapAPIController::Instance();
  auto current = map->CurBusinessData();
  int place = 0;
  for (auto& business : map->CurOpenedCityData()->businesses) {
    // Counts every business of the city, even one that can't be placed: if the second is missing,
    // the third still goes to "business3".
    auto controller =
        PutStructure<BusinessController>(city, "business" + std::to_string(++place),
                                         Fill(MapDownloadController::BUSINESS_ADDRESSABLE_ID, business.slug));
    if (!controller) continue;
    controller->Init(business);
    // Stays null when the business that the player builds isn't in the city shown, or when there
    // is none.
    if (current && business.sequence == current->sequence) curBusinessController = controller;
    if (business.sequence == map->CurOpenedBusinessData()->sequence) finishedBusiness = controller;
  }
}

void MapSceneController::OnDestroy() {
  // The pace is the stage's and outlasts this map. Left at 5, it would hurry the next scene, where
  // this OnFrame no longer resets it.
  Of<Stage>().pace = 1;
  // Perhaps something was being cleared.
  if (auto sounds = SoundManager::Instance()) sounds->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX1, true);
}

// All holders share one object, which `held` only watches: if two of them overlap, the lock ends
// with the last copy. The blocker comes up at once but goes in a later OnFrame, since nothing
// tells when that copy is dropped.
MapSceneController::Held MapSceneController::Hold() {
  Held lock = held.lock();
  if (!lock) held = lock = std::make_shared<bool>();
  ShowHeld(true);
  return lock;
}

void MapSceneController::ShowHeld(bool on) {
  // OnFrame calls this all the time; listeners of onHold hear of changes only.
  if (raycastBlockerCanvas->Object().IsShown() == on) return;
  raycastBlockerCanvas->Object().SetShown(on);
  onHold(on);
}

Routine MapSceneController::LookAt(const StructureController& structure) {
  return touchGestureControllerRef->AnimateCameraTo(structure.Object().WorldPosition(), kNear);
}

void MapSceneController::LookAtAll() {
  touchGestureControllerRef->AnimateCameraTo({}, touchGestureControllerRef->WholeMap());
}

void MapSceneController::OnFrame() {
  double now = Of<Stage>().Time();
  double& pace = Of<Stage>().pace;
  if (IsHeld()) heldAt = now;
  // The pause is measured in the game's time, which runs faster when hurried, so it is stretched
  // alike: 0.5 * 5 = 2.5 seconds there are half a second for the player. A lock taken within it
  // keeps the hurry going.
  if (now > heldAt + kBreath * pace) pace = 1;
  // Whoever hurries still taps when it is over, and means nothing that lies there.
  ShowHeld(IsHeld() || pace > 1);
}

// The back key, where no popup and no screen has taken it.
void MapSceneController::OnLateFrame() {
  auto flow = ScreenFlow::Instance();
  bool isFree = !flow->IsPopActive() && SceneTransition::Instance()->CloudAnimState != 1;
  // TakeBack is asked last, so the press isn't taken here while a popup, the clouds or a lock
  // stand in the way.
  if (!isFree || IsHeld() || !Of<Input>().TakeBack()) return;
  if (flow->IsOn(MapScreens::MainMapScreen)) return OnClickBack();
  if (flow->IsOn(MapScreens::CityIntroductionScreen, MapScreens::CityCompletionScreen))
    return RefuseBackKey();
  flow->ShowPrevScreen();
}

void MapSceneController::OnClickBack() {
  if (SceneTransition::Instance()->CurrentScene == EScene::Menu) return;
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud);
}
