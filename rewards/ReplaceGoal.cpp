/*
 * Shows a popup that swaps one daily goal for another, paid with gems or with a rewarded video.
 * Open remembers the goal's place and id and decides which of the two buttons is offered; OnGoals
 * uses the id to close the popup when that goal has left the list. Both ways end in
 * DailyGoalUI::Swap, except that a video whose popup has gone asks RewardRequests directly.
 */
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
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "rewards/DailyGoalUI.h"
#include "rewards/Goals.h"
#include "rewards/RewardRequests.h"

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
  // at() throws for a place outside the list, so the caller has to pass a valid one.
  auto& goal = OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.at(size_t(place));
  shownGoal = goal.id;
  ShowKind(goal, *GoalPanel, *GoalIcon, *HeaderText);
  Object().Show();
  // The larger count wins, so a video that only one side has counted is still used up: 1 in the
  // goal and 2 on the device make 2.
  int watched = std::max(goal.videos, Of<Device>().Protected().GetInt(Counter(place)));
  bool hasVideos = watched < CUpdateGoal::videos;
  ReplaceWithWatchBtn->Object().SetShown(hasVideos);
  ReplaceWithGemsBtn->Object().SetShown(!hasVideos);
  panel->SetScale(0.6f);
  ScaleTo(*panel, 1, kSpringsIn).With(Ease::OutBack);
}

void ReplaceGoal::OnGoals() {
  auto& goals = OfPlayer<Goals>().GoalsData.data.dailyGoals.goals;
  // Looked up by id and not by place, because another goal may now stand in the same place.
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
  if (TellIfOffline()) return;
  // The other goal is earned even if a login begins the menu anew meanwhile, and this popup with it.
  auto over = [self = Ref(this), place = goalToReplace](AdStatus outcome) {
    if (!AdsManager::IsRewarded(outcome)) return;
    Report(DAILYGOAL_PARAMETERS::goal_reset_ad);
    auto requests = RewardRequests::Instance();
    // The Ref is empty once this popup is gone. The place was copied into the callback, so the
    // request can still go out, for 0 gems, and the counter goes up when the goal has been
    // replaced.
    if (!self)
      return requests->ResetGoalWithID(place, ThePlayer().level, 0,
                                       {requests.get(), [place] { increaseWatchcount(place); }});
    self->closePopup();
    DailyGoalUI::Instance()->Swap(place, 0);
  };
  AdsManager::Instance()->Show_RewardedVideo({AdsManager::Instance().get(), over});
}

void ReplaceGoal::increaseWatchcount(int place) {
  auto& store = Of<Device>().Protected();
  store.Set(Counter(place), store.GetInt(Counter(place)) + 1);
}
