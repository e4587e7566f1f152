/*
 * Keeps the business scene in step with the purse and the buildings, and leads a finished business
 * to its reward. UpdateUI redraws what depends on them, and is called when the purse changes, a
 * building starts, changes its picture or stands, or quick-build mode turns. The end runs one way:
 * the completion check sets its flag, the party follows, the next button opens the bank's screen,
 * and ShowReward claims, opens the chest and leaves for the map. The two flags for completion and
 * party are not reset here, so the party comes once.
 */
#include "city/business/IslandUiManager.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/Brag.h"
#include "app/Fitting.h"
#include "app/GameConfig.h"
#include "app/GameUIHandler.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/NoInternetPopup.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/RefuseBackKey.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "app/TutorialProgress.h"
#include "app/config/StarMilestone.h"
#include "chests/ChestReveal.h"
#include "city/BuildingTutorial.h"
#include "city/CityNames.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/business/IslandBuilding.h"
#include "city/business/IslandController.h"
#include "city/business/QuickBuildScript.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/Promotion.h"
#include "net/InternetReachability.h"

COMPONENT(IslandUiManager);

namespace {

constexpr double kSlide = 0.25, kBeforeParty = 0.4;
constexpr float kAbove = 260, kBelow = -460;  // where what has slid away lies

MapAPIController& Map() {
  return *MapAPIController::Instance();
}

std::string OpenedName() {
  auto business = Map().CurOpenedBusinessData();
  return business ? NameOf(*business) : "";
}

}  // namespace

void IslandUiManager::OnInstance() {
  curOpenedBankData = OfPlayer<PlayersCity>().bankData;
  BtnBusiness->onClick += Handler(this, &IslandUiManager::OnClickBusinessButton);
  BtnHome->onClick += Handler(this, &IslandUiManager::OnClickHomeButton);
  BtnMainMenu->onClick += Handler(this, &IslandUiManager::OnClickMainMenuButton);
  BtnShare->onClick += Handler(this, &IslandUiManager::OnClickShareButton);
  BtnNext->onClick += Handler(this, &IslandUiManager::OnClickNextButton);
  emptyArea->onClick += Handler(this, &IslandUiManager::OnClickEmptyArea);
  tapToContinueButton->onClick += Handler(this, &IslandUiManager::HideIntroduction);
  Of<Purse>().onChange += Handler(this, &IslandUiManager::UpdateUI);
  Map().onBuildings += Handler(this, &IslandUiManager::ShowBuildings);
}

void IslandUiManager::OnStart() {
  // No buildings means that the island couldn't be set up. It leaves before the lines below, which
  // rely on an opened business.
  if (IslandController::Instance()->islands.empty()) return LeaveForMap();
  auto header = GenericEconomyHeaderController::Instance();
  header->ShowBalancesOnly();
  header->StandInMiddle();
  BussinessNameText->Set(OpenedName());
  islandIndex->Set(std::to_string(Map().CurOpenedBusinessData()->sequence));
  UpdateUI();
  Settings::PlayMusic();
  IntroduceQuickBuild();
}

// To each player once, and again when it has changed.
void IslandUiManager::IntroduceQuickBuild() {
  constexpr const char* kIntroduced = "QuickBuildFTUEShown";
  // Tested first, so that a visit to the first business uses up neither the stored mark nor the
  // flag for a change.
  if (!hasQuickBuild()) return;
  auto& store = Of<Device>().Protected();
  // Read and cleared in one step: a change brings the overlay back once, not at every visit.
  bool hasChanged = std::exchange(OfPlayer<TutorialProgress>().isNewBuildFtueMig, false);
  if (store.GetBool(kIntroduced) && !hasChanged) return;
  quickBuildIntroductionOverlay->Show();
  store.Set(kIntroduced, true);
  store.Set(MyGamePrefs::NewBuildFtueMig, "false");
}

// --- What is shown ---

void IslandUiManager::UpdateUI() {
  finishedText->Set(ProgressOf(Map().CurOpenedBusinessUserData()));
  for (auto& button : IslandController::Instance()->Btns_QuickBuild) button->Check_BtnState();
  UpdateBuildButton();
  onUpdate();
}

void IslandUiManager::UpdateBuildButton() {
  auto& buildings = IslandController::Instance()->islands;
  // Each building is held against the whole purse by itself. With 100 bricks and two buildings at
  // 60 the badge says 2, though only one of them can then be paid.
  auto payable = std::ranges::count_if(buildings, [](auto& building) {
    return !building->IsComplete() && !building->isBuilding && building->CanBePaid();
  });
  BuildNotification->SetShown(payable > 0);
  BuildNotificationText->Set(std::to_string(payable));
  BtnBusinessHammer->SetBool("calls", payable > 0);
}

bool IslandUiManager::hasQuickBuild() const {
  auto business = Map().CurOpenedBusinessData();
  return business && business->sequence > 1;
}

void IslandUiManager::ActiveQuickBuildMode(bool active) {
  // Switching to the mode that is already set does nothing. A finished business can't enter the
  // mode, but leaving it is still possible.
  if (isQuickBuildMode == active || (active && IsAllUpgradeDoneForCurOpenedBusiness())) return;
  isQuickBuildMode = active;
  emptyArea->Object().SetShown(active);
  MoveTo(*StartObj, {0, active ? kBelow : 0}, kSlide);
  UpdateUI();
}

void IslandUiManager::SlideHUD(bool isIn) {
  MoveTo(*Res, {0, isIn ? 0 : kAbove}, kSlide);
}

bool IslandUiManager::IsAllUpgradeDoneForCurOpenedBusiness() const {
  return Map().CurOpenedBusinessUserData().IsAllUpgradeDone();
}

bool IslandUiManager::IsUpgradingAnyBuilding() const {
  return std::ranges::any_of(IslandController::Instance()->islands, [](auto& b) { return b->isBuilding; });
}

// --- Building ---

void IslandUiManager::ShowBuildings() {
  // A building under construction is passed over: its own animation changes the picture, and a
  // refresh would show the new level too early.
  for (auto& building : IslandController::Instance()->islands)
    if (!building->isBuilding) building->Refresh();
  UpdateUI();
  // The fetched levels may already be complete although no upgrade ended here, so the end is
  // looked for after a refresh too.
  CheckIfAllBuildingUpgradeCompleted();
}

void IslandUiManager::OnClickBusinessButton() {
  if (!BuildingTutorial::HasConnection()) return;
  // The waiting party comes before the other cases. If all levels are reached but the flag is
  // still off, the finished screen opens, unless a building is still growing, when the tap does
  // nothing. Otherwise there is something left to build.
  if (isAllBusinessUpgradeCompleted) return ShowCongratulationScreen();
  if (IsAllUpgradeDoneForCurOpenedBusiness()) {
    if (!IsUpgradingAnyBuilding()) ScreenFlow::Instance()->ShowScreen(EBusinessScreens::AllBusinessCompleted);
    return;
  }
  // Leaving the mode slides the lower controls back, so they are in place when the build screen
  // closes.
  ActiveQuickBuildMode(false);
  ScreenFlow::Instance()->ShowScreen(EBusinessScreens::Business);
}

void IslandUiManager::OnUpgradedBuilding() {
  LoginManager::Instance()->InvokeUserProfile();  // with the star that it brought
  UpdateUI();
  auto flow = ScreenFlow::Instance();
  // The build screen would cover the island, where the building now begins to grow.
  if (flow->IsOn(EBusinessScreens::Business)) flow->ShowPrevScreen();
  OfPlayer<Promotion>().SendOnTapFollowUpEvent("build_city_constructed");
}

// Each building calls this when it stands; of several the last one counts.
void IslandUiManager::CheckIfAllBuildingUpgradeCompleted() {
  // The building that calls must have cleared its own isBuilding before, or the end would not be
  // noticed.
  if (isAllBusinessUpgradeCompleted || IsUpgradingAnyBuilding()) return;
  if (!IsAllUpgradeDoneForCurOpenedBusiness()) return;
  // Set before the delayed call. A refresh within these 0.4 seconds runs this check again and
  // would otherwise start a second party.
  isAllBusinessUpgradeCompleted = true;
  Map().FetchAllSpecialBusinessData();
  MapDownloadController::Instance()->DownloadAllMapAssets();
  CallLater(kBeforeParty, &IslandUiManager::OnCompletedAllBuildingUpgrade);
}

// --- A finished business ---

void IslandUiManager::OnCompletedAllBuildingUpgrade() {
  if (!ScreenFlow::Instance()->Find(EPopup::NOINTERNET)) return ShowCongratulationScreen();
  // Without a connection it waits until the player taps the hammer, which must be there again.
  ActiveQuickBuildMode(false);
}

void IslandUiManager::ShowCongratulationScreen() {
  // The timer, the business button and the menu button can all lead here; the exchange lets the
  // first through and turns the others away.
  if (std::exchange(CongratulationScreenShown, true)) return;
  // Set directly, because ActiveQuickBuildMode(false) would slide StartObj up to 0 while it has to
  // go down here.
  isQuickBuildMode = false;
  auto flow = ScreenFlow::Instance();
  if (flow->IsOn(EBusinessScreens::Business)) flow->ShowPrevScreen();
  HideHUD();
  MoveTo(*StartObj, {0, kBelow}, kSlide).OnDone([this] { OnFinishedUiAnimation(); });
}

void IslandUiManager::OnFinishedUiAnimation() {
  // Hidden only when the slide is over, so that the controls are seen to leave before the end's
  // controls appear.
  StartObj->Hide();
  End->Show();
  completeText->SetTerm("business.finished", {OpenedName()});
  ScreenFlow::Instance()->ShowScreen(EBusinessScreens::Congratulation);
  auto business = Map().CurOpenedBusinessData();
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::business_building_metagame,
                                   business->name + "_completed");
}

void IslandUiManager::OnClickNextButton() {
  if (TellIfOffline()) return;
  ScreenFlow::Instance()->ShowScreen(EBusinessScreens::BankUpgradeScreen);
}

void IslandUiManager::OnClickShareButton() {
  Brag("business.shared", OpenedName(), '1');
}

void IslandUiManager::ShowReward() {
  auto& rewards = TheConfig().businessRewards.complitionRewards;
  // Business 1 has entry 0. A sequence of 0 would turn into a huge index, so the test below sends
  // it to the map just like a business beyond the end of the list.
  size_t index = size_t(Map().CurOpenedBusinessData()->sequence - 1);
  if (index >= rewards.size()) return LeaveForMap();
  auto& reward = rewards[index];
  // A negative amount in the configuration counts as nothing.
  Money won{.coins = std::max(0, reward.coins),
            .gems = std::max(0, reward.gems),
            .bricks = std::max(0, reward.bricks),
            .energies = std::max(0, reward.energy)};
  // The loading sign goes up and down under this one name, so both the answer and the lost
  // connection have to take it down.
  constexpr const char* kWaits = "a business reward";
  GameUIHandler::Instance()->ShowSimpleLoading(kWaits);
  // What couldn't be claimed comes with the next login.
  auto claimed = [ui = Ref(this), won](const StarMilestoneRewards* granted) {
    // If this screen has gone by the time the answer comes, nothing is booked here.
    if (!ui) return;
    GameUIHandler::Instance()->HideSimpleLoading(kWaits);
    // An answer without a grant skips the booking and the chest.
    if (!granted) return ui->LeaveForMap();
    // Only what fits is booked, while the chest shows all that was won. When the two differ, the
    // chest is told that energy was discarded.
    Money given = Fitting(won);
    // The chest gets the same words as held, and the two must stay equal for it to find this
    // amount.
    Of<Purse>().BookAndHold("business reward", given);
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::bricks_earned,
                                                     GameEconomyKeyEvents::business_complete, won.bricks);
    ui->ShowHUD();
    ChestReveal{.won = won,
                .held = "business reward",
                .isEnergyDiscarded = given != won,
                .then = Handler(ui.get(), &IslandUiManager::LeaveForMap)}
        .Show();
  };
  // Without an answer the popup offers the whole of ShowReward again, which puts the loading sign
  // up anew; that is why it is taken down first.
  HandlerOf<> lost{this, [this] {
                     GameUIHandler::Instance()->HideSimpleLoading(kWaits);
                     NoInternetPopup::Show(EConEnums::OnBusinessReward,
                                           Handler(this, &IslandUiManager::ShowReward));
                   }};
  CityRequests::Instance()->ClaimStarMilestoneData(reward.starCount, -1, true, claimed, lost);
}

// --- Leaving ---

void IslandUiManager::LeaveForMap() {
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
  SoundManager::Instance()->StopBackgroundMusic();
}

void IslandUiManager::OnClickHomeButton() {
  if (TellIfOffline()) return;
  // One that has just been finished is left with its reward.
  bool isDue = IsUpgradingAnyBuilding() || isAllBusinessUpgradeCompleted;
  // With levels still open the player may go to the map even while a building grows. Only the last
  // building's growth, or a finished business, holds them here.
  if (isDue && IsAllUpgradeDoneForCurOpenedBusiness())
    return ToastManager::Instance()->ShowToast("This functionality is not available here");
  LeaveForMap();
}

void IslandUiManager::OnClickMainMenuButton() {
  // Stricter than the way to the map: any building under construction keeps the player from the
  // menu, whatever levels are left.
  if (IsUpgradingAnyBuilding())
    return ToastManager::Instance()->ShowToast("Home functionality is not available!");
  // First comes the party; without a connection nobody has to wait for it.
  if (isAllBusinessUpgradeCompleted && InternetReachability::Instance()->IsOnline())
    return ShowCongratulationScreen();
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud);
}

void IslandUiManager::OnFrame() {
  auto flow = ScreenFlow::Instance();
  // TakeBack stands last, so the key isn't taken while a popup is open or the clouds are moving.
  if (flow->IsPopActive() || SceneTransition::Instance()->CloudAnimState != 0 || !Of<Input>().TakeBack())
    return;
  // One press undoes one thing, from the top down: the introduction, an open screen, quick-build
  // mode, and only then the scene. The mode is tested before Menu, because it runs on that screen
  // and would otherwise be skipped.
  if (quickBuildIntroductionOverlay->IsShown()) return HideIntroduction();
  if (flow->IsOn(EBusinessScreens::Business, EBusinessScreens::AllBusinessCompleted))
    return flow->ShowPrevScreen();
  if (isQuickBuildMode) return ActiveQuickBuildMode(false);
  if (flow->IsOn(EBusinessScreens::Menu)) return OnClickHomeButton();
  RefuseBackKey();
}
