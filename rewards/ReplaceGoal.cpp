#include "rewards/ReplaceGoal.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/AdsManager.h"
#include "app/OfPlayer.h"
#include "app/TellIfOffline.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/InsufficientPopups.h"
#include "net/Purse.h"
#include "rewards/DailyGoalUI.h"
#include "rewards/Goals.h"

COMPONENT(ReplaceGoal);

namespace {

constexpr int NeededGems = 5;
constexpr double kSpringsIn = 0.25;

void Report(DAILYGOAL_PARAMETERS how) {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::daily_goal, how);
}

}  // namespace

void ReplaceGoal::OnCreate() {
  ReplaceWithGemsBtn->onClick += Handler(this, &ReplaceGoal::replaceGoalwithGems);
  ReplaceWithWatchBtn->onClick += Handler(this, &ReplaceGoal::replaceGoalWithWatchVideo);
  CloseBtn->onClick += Handler(this, &ReplaceGoal::closePopup);
  Txt_GemsCount->Set(std::to_string(NeededGems));
}

void ReplaceGoal::Open(int place) {
  goalToReplace = place;
  auto& goal = OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.at(size_t(place));
  shownGoal = goal.id;
  ShowKind(goal, *GoalPanel, *GoalIcon, *HeaderText);
  Object().Show();
  bool hasVideos = Of<Device>().Protected().GetInt(Counter(place)) < CUpdateGoal::videos;
  ReplaceWithWatchBtn->Object().SetShown(hasVideos);
  ReplaceWithGemsBtn->Object().SetShown(!hasVideos);
  panel->SetScale(0.6f);
  ScaleTo(*panel, 1, kSpringsIn).With(Ease::OutBack);
}

void ReplaceGoal::OnGoals() {
  auto& goals = OfPlayer<Goals>().GoalsData.data.dailyGoals.goals;
  if (!std::ranges::count(goals, shownGoal, &Goal::id)) closePopup();
}

void ReplaceGoal::closePopup() {
  Object().Hide();
}

void ReplaceGoal::replaceGoalwithGems() {
  if (TellIfOffline()) return;
  closePopup();
  if (!Of<Purse>().CanPay({.gems = NeededGems}))
    return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Gems);
  DailyGoalUI::Instance()->Swap(goalToReplace, NeededGems);
  Report(DAILYGOAL_PARAMETERS::goal_reset_gems);
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::gems_spend,
                                                   GameEconomyKeyEvents::reset_daily_goal, NeededGems);
}

void ReplaceGoal::replaceGoalWithWatchVideo() {
  if (!TellIfOffline())
    AdsManager::Instance()->Show_RewardedVideo(Handler(this, &ReplaceGoal::OnCallbackShowRV));
}

void ReplaceGoal::OnCallbackShowRV(AdStatus outcome) {
  if (!AdsManager::IsRewarded(outcome)) return;
  closePopup();
  DailyGoalUI::Instance()->Swap(goalToReplace, 0);
  Report(DAILYGOAL_PARAMETERS::goal_reset_ad);
}

void ReplaceGoal::increaseWatchcount(int place) {
  auto& store = Of<Device>().Protected();
  store.Set(Counter(place), store.GetInt(Counter(place)) + 1);
}
