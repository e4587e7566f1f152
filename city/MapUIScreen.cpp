/*
 * Draws the badges and labels over the map and answers its buttons. It is told of no changes in
 * bricks, bank, raids or stars: while enabled it reads them anew every second, so an answer of the
 * server shows at the next look. Most taps fold the side bar and hand over to the map, a popup or
 * another screen. The map's lock arrives through onHold and switches buttons off. The side bar and
 * the tip live on delayed calls, so whatever changes them has to mind a call or motion that is
 * still under way.
 */
#include "city/MapUIScreen.h"

#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "city/BankController.h"
#include "city/BusinessController.h"
#include "city/City.h"
#include "city/CityNames.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "city/MapSceneController.h"
#include "city/StarMilestones.h"
#include "city/raid/RaidLog.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/ShieldManagement.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/MenuTap.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"

COMPONENT(MapUIScreen);

namespace {

constexpr double kLooksEvery = 1;
constexpr double kFolds = 0.48;                     // the side bar, as its animation does
constexpr double kTipWaits = 3, kTipSprings = 0.3;  // before it comes and before it goes

}  // namespace

void MapUIScreen::OnInstance() {
  btn_Home->onClick += Handler(this, &MapUIScreen::OnHomeClicked);
  btn_Build->onClick += Handler(this, &MapUIScreen::OnBuildClicked);
  btn_RaidLog->onClick += Handler(this, &MapUIScreen::OnRaidLogClicked);
  btn_StarMilestone->onClick += Handler(this, &MapUIScreen::OnClick_StarMilestone);
  btn_DailyGoal->OnClick() += Handler(this, &MapUIScreen::CloseBar);
  btn_Leaderboard->OnClick() += Handler(this, &MapUIScreen::OnLeaderboardClicked);
  btn_Shield->OnClick() += {this, [this] {
                              CloseBar();
                              ShieldManagement::OpenPolicePopup();
                            }};
  btn_Settings->OnClick() += Handler(this, &MapUIScreen::OnSettingsClicked);
  btn_Map->OnClick() += Handler(this, &MapUIScreen::OnMapClicked);
  btn_VeritcalBar->onClick += Handler(this, &MapUIScreen::OnMapClicked);
  btn_DownArrow->onClick += Handler(this, &MapUIScreen::OpenBar);
  btn_UpArrow->onClick += Handler(this, &MapUIScreen::CloseBar);
  // The event is the map's, so the map has to exist before this screen is set up.
  MapSceneController::Instance()->onHold += {this, [this](bool isHeld) { EnableMapUIButtons(!isHeld); }};
  btn_Leaderboard->Object().SetShown(TheConfig().start.showLeaderBoard);
}

void MapUIScreen::OnEnable() {
  RefreshStarmilestone();
  ShowNews();
  // The repeated look starts only after a second, hence the direct one above.
  CallEvery(kLooksEvery, kLooksEvery, &MapUIScreen::ShowNews);
}

void MapUIScreen::OnDisable() {
  // Only the looks stop. A fold that is due still runs, so the bar isn't found half closed later.
  CancelCalls(&MapUIScreen::ShowNews);
}

// --- What is new ---

void MapUIScreen::ShowNews() {
  ShowBuildings();
  ShowStars();
  // Stands before the test for the bank, as do buildings and stars: they are drawn even while the
  // bank's data is unknown. The shield's label and badges then keep what they showed.
  shineEffectObj->SetShown(RaidRequests::Instance()->AreNews());
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank) return;
  btn_Shield->SetLabel(Fill("{0}/{1}", bank->currentShield, bank->maxShield));
  int hireable = ShieldManagement::Hireable();
  btn_Shield->SetBadge(hireable);
  barNotification->SetShown(hireable > 0);
  barNotificationText->Set(std::to_string(hireable));
}

// The first plot is cleared once there is a bank.
bool MapUIScreen::IsBankNext() const {
  // Asked by the label and by the tap alike, so both mean the same thing. The bank's controller
  // belongs to the condition because OnBuildClicked uses it without another test.
  auto map = MapSceneController::Instance();
  auto& business = map->curBusinessController;
  return business && business->IsToBeCleared() && !City::HasBank() && map->bankController;
}

void MapUIScreen::ShowBuildings() {
  if (IsBankNext()) {
    // The bank is a single thing to build, so the number is fixed and only the badge depends on
    // the bricks.
    int price = TheConfig().start.buildBankBricks;
    buildNotification->SetShown(Of<Purse>().CanPay({.bricks = price}));
    buildNotificationText->Set("1");
    return buildText->SetTerm("257");
  }
  auto map = MapAPIController::Instance();
  auto business = map->CurBusinessData();
  auto built = map->GetCurOrMaxBusinessUserData();
  // Each building is counted as if it alone were paid: with 100 bricks and next levels at 60, 80
  // and 120 this gives 2, though 60 and 80 together cost more. Without data it is 0 and the badge
  // goes.
  int payable = built ? built->GetTotalUpgradebleUnit(ThePlayer().bricks) : 0;
  buildNotification->SetShown(payable > 0);
  buildNotificationText->Set(std::to_string(payable));
  // Asked before the test below, which would blank the label, as there may be no current business
  // any more.
  if (map->areAllBusinessesFinished()) return buildText->SetTerm("942");
  if (!business || !built) return buildText->Set("");
  buildText->Set(NameOf(*business) + " " + ProgressOf(*built));
}

void MapUIScreen::RefreshStarmilestone() {
  // The stars are asked for at every enabling, the milestones only while none are known. ShowStars
  // below draws what is there already; the answers appear with a later look.
  if (InternetReachability::Instance()->IsOnline()) CityRequests::Instance()->GetBusinessStarData();
  // Home has asked for them, perhaps in vain.
  if (OfPlayer<StarMilestones>().StarMilestone.data.empty())
    CityRequests::Instance()->GetStarMilestoneData(/*quietly=*/true);
  ShowStars();
}

// Without a connection nobody knows.
void MapUIScreen::ShowStars() {
  auto& milestones = OfPlayer<StarMilestones>();
  bool isKnown = InternetReachability::Instance()->IsOnline() && !milestones.StarMilestone.data.empty();
  // Unknown counts as nothing waiting, which hides the badge and calms the animation. The slider
  // keeps its last fill, as the method leaves before it.
  int waiting = isKnown ? milestones.Waiting() : 0;
  StarMilestoneStarText->Object().SetShown(isKnown);
  MilestoneNotification->SetShown(waiting > 0);
  MilestoneNotificationText->Set(std::to_string(waiting));
  starMilestoneAnim->SetBool("calls", waiting > 0);
  if (!isKnown) return;
  StarMilestoneStarText->Set(milestones.WayToNext());
  StarMilestoneSlider->SetFill(milestones.PartOfWay());
}

// --- Ways out ---

void MapUIScreen::OnLeaderboardClicked() {
  CloseBar();
  // MayOpen isn't asked without a connection, so the player isn't told two things at once.
  if (!TellIfOffline() && MayOpen(Needs::Connection, "leaderboard"))
    ScreenFlow::Instance()->ShowPopup(EPopup::LEADERBOARD_POPUP);
}

void MapUIScreen::OnHomeClicked() {
  CloseBar();
  MapSceneController::Instance()->OnClickBack();
}

void MapUIScreen::OnRaidLogClicked() {
  // Asked before the bar is folded: without a connection it stays as it is.
  if (TellIfOffline()) return;
  CloseBar();
  RaidLogPanel::Show(RaidLogPanel::RaidLog);
}

void MapUIScreen::OnBuildClicked() {
  if (MapAPIController::Instance()->areAllBusinessesFinished())
    return ToastManager::Instance()->ShowToast("All Areas Completed!");
  auto map = MapSceneController::Instance();
  if (IsBankNext()) return map->bankController->OnClickStructure();
  // Does the same as a tap on the plot itself, and nothing when the city shown doesn't hold the
  // business being built.
  if (map->curBusinessController) map->curBusinessController->OnClickStructure();
}

void MapUIScreen::OnMapClicked() {
  if (TellIfOffline()) return;
  CloseBar();
  ScreenFlow::Instance()->ShowScreen(MapScreens::BookMapScreen);
}

void MapUIScreen::OnSettingsClicked() {
  CloseBar();
  ScreenFlow::Instance()->ShowScreen(MapScreens::Settings);
}

void MapUIScreen::OnClick_StarMilestone() {
  CloseBar();
  if (TellIfOffline() || !MayOpen(Needs::Connection, "startmilestone")) return;
  // Asked for again even if known, and not quietly this time. The screen opens without waiting for
  // the answer.
  CityRequests::Instance()->GetStarMilestoneData();
  ScreenFlow::Instance()->ShowScreen(MapScreens::StarMilestone);
}

// --- The side bar ---

void MapUIScreen::OpenBar() {
  // A fold still due from CloseBar would hide the bar up to 0.48 seconds after it was opened.
  CancelCalls(&MapUIScreen::FoldBar);
  closedBar->Hide();
  barObj->Show();
  barObj->Get<Animator>()->SetBool("IsOpen", true);
}

void MapUIScreen::CloseBar() {
  // Handlers call this whether the bar is open or not. A hidden bar has nothing to fold, and a
  // fold under way isn't started again.
  if (!barObj->IsShown() || IsCallDue(&MapUIScreen::FoldBar)) return;
  // The bar stays shown while this plays; FoldBar then swaps it for the closed one.
  barObj->Get<Animator>()->SetBool("IsOpen", false);
  CallLater(kFolds, &MapUIScreen::FoldBar);  // even if another screen lies over it by then
}

void MapUIScreen::FoldBar() {
  barObj->Hide();
  closedBar->Show();
}

// --- For others ---

void MapUIScreen::ShowMapButtonTooltipWithDelay() {
  CallLater(kTipWaits, &MapUIScreen::ShowMapButtonTooltip);
}

void MapUIScreen::ShowMapButtonTooltip() {
  // While something plays or lies over the map, it tries again every three seconds.
  if (!MapSceneController::Instance()->IsLookedAt()) return ShowMapButtonTooltipWithDelay();
  // An earlier tip may still be shrinking, and its motion would work against the new one.
  Of<Tweens>().Kill(*mapButtonTooltip);
  mapButtonTooltip->Show();
  mapButtonTooltip->SetScale(0);
  ScaleTo(*mapButtonTooltip, 1, kTipSprings).With(Ease::OutBack);
  // Counted from the start of its growth: the tip stands at full size for 3 - 0.3 = 2.7 seconds
  // and is gone 3.3 seconds after it came.
  CallLater(kTipWaits, &MapUIScreen::HideMapButtonTooltip);
}

void MapUIScreen::HideMapButtonTooltip() {
  Of<Tweens>().Kill(*mapButtonTooltip);
  // Hidden only at the end, or the shrinking wouldn't be seen.
  ScaleTo(*mapButtonTooltip, 0, kTipSprings).OnDone([this] { mapButtonTooltip->Hide(); });
}

void MapUIScreen::EnableMapUIButtons(bool usable) {
  for (auto& button : {btn_VeritcalBar, btn_DownArrow, btn_Home, btn_RaidLog, btn_Build})
    button->SetUsable(usable);
  // These are features with a Button on their object, so it has to be fetched first.
  for (auto& feature : {btn_Map, btn_Leaderboard, btn_Shield, btn_Settings, btn_DailyGoal})
    feature->Get<Button>()->SetUsable(usable);
}
