#include "city/CityBanners.h"

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "city/StarMilestones.h"
#include "engine/template/Templates.h"
#include "menu/InGameNotifications.h"
#include "net/PlayerProfile.h"

COMPONENT(CityBanners);

namespace {

constexpr double kLooksAgain = 0.5;

// The stars that the player needs for the next milestone: 0 while that isn't known, and after the last one.
struct NextMilestone {
  int stars = 0;
};

}  // namespace

void CityBanners::OnStart() {
  CityRequests::Instance()->onStarMilestones += Handler(this, &CityBanners::FindNextMilestone);
  LoginManager::Instance()->onProfile += Handler(this, &CityBanners::LookForMilestone);
  MapAPIController::Instance()->onUpdateBankData += Handler(this, &CityBanners::AwaitFullBank);
}

void CityBanners::FindNextMilestone() {
  auto next = ThePlayer().stars < 0 ? nullptr : OfPlayer<StarMilestones>().Next();
  OfPlayer<NextMilestone>().stars = next ? next->starLevel : 0;
}

void CityBanners::LookForMilestone() {
  CancelCalls(&CityBanners::LookForMilestone);
  // The way to it is on the map, and what was just built may be about to be celebrated.
  if (IsIn(EScene::Business)) return CallLater(kLooksAgain, &CityBanners::LookForMilestone);
  int stars = ThePlayer().stars;
  int next = OfPlayer<NextMilestone>().stars;
  if (next == 0 || stars < next) return;
  FindNextMilestone();
  InGameNotifications::Instance()->ShowNotification(Notification_Type::StarMilestone, {.value = stars});
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::star_milestone,
                                   fmt::format("{}_{}", NameOf(START_MILESTONE::milestone_unlocked), stars));
}

void CityBanners::WarnOfRaids() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  auto flow = ScreenFlow::Instance();  // none once the scene is left
  if (!bank || bank->currentShield > 0 || !IsIn(EScene::Menu) || !flow) return;
  // Over a popup it would cover the title.
  if (flow->IsPopActive()) return CallLater(kLooksAgain, &CityBanners::WarnOfRaids);
  InGameNotifications::Instance()->ShowNotification(Notification_Type::Shield);
}

// Anew whenever it has changed.
void CityBanners::AwaitFullBank() {
  CancelCalls(&CityBanners::TellOfFullBank);
  auto& bank = OfPlayer<PlayersCity>().bankData;
  int64_t seconds = bank && bank->isBuilt ? bank->SecondsUntilFull() : 0;
  if (seconds > 0) CallLater(double(seconds), &CityBanners::TellOfFullBank);
}

void CityBanners::TellOfFullBank() {
  // Whoever has logged out meanwhile has none.
  if (OfPlayer<PlayersCity>().bankData)
    InGameNotifications::Instance()->ShowNotification(Notification_Type::Bank);
}
