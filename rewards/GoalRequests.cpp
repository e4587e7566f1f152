/*
 * Fetches the daily goals, claims their rewards and replaces single goals, each by way of Ask,
 * which counts the requests under way. A good answer overwrites the list in Goals, Arrived tidies
 * it, and onGoals then tells whoever shows it. After a refused claim or replacement the player is
 * told why, and the profile and the goals are loaded anew.
 */
#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/Fitting.h"
#include "app/KeepReply.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "rewards/DailyGoalUI.h"
#include "rewards/Goals.h"
#include "rewards/RewardRequests.h"

// What the daily goals ask of the server.

namespace {

// An entry may be empty. The places of goals count without those.
void Arrived() {
  // Has to run on a new list before a place is looked up in it, since removing entries moves the
  // later goals forward: of A, an empty one and B, B goes from place 2 to 1.
  auto& goals = OfPlayer<Goals>();
  std::erase_if(goals.GoalsData.data.dailyGoals.goals, [](auto& goal) { return Same(goal, Goal()); });
  goals.sinceTold.Begin();
}

// The server's own, of the goal that the player sees there.
std::string IdAt(int place) {
  auto& all = OfPlayer<Goals>().GoalsData.data.dailyGoals.goals;
  // A negative place turns into a huge size_t and so gives the empty id too.
  return size_t(place) < all.size() ? std::to_string(all[size_t(place)].id) : "";
}

// Counts what is under way: see `Goals::asked`.
template <class... Request>
void Ask(RestAPI::Success success, RestAPI::Failure failure, const Request&... request) {
  ++OfPlayer<Goals>().asked;
  auto requests = RewardRequests::Instance().get();
  // Wraps success and failure alike, so either way one is taken off. The count falls before the
  // answer is handled, and listeners of onGoals no longer see this request as pending.
  auto counted = [](auto answered) {
    return [answered](auto& reply) {
      auto& asked = OfPlayer<Goals>().asked;
      asked = std::max(0, asked - 1);  // another player may have come meanwhile, for whom none was sent
      answered(reply);
    };
  };
  RestAPI::Call(request..., {requests, counted(success)}, {requests, counted(failure)});
}

}  // namespace

void RewardRequests::GetCurrentGoals() {
  auto shown = [this] {
    auto& goals = OfPlayer<Goals>();
    Arrived();
    onGoals();
    // Whoever has gone on meanwhile doesn't want them there any more.
    auto flow = ScreenFlow::Instance();
    bool isWaiting = IsIn(EScene::Map) && flow->IsOn(MapScreens::MainMapScreen) && !flow->IsPopActive();
    // The wish is cleared even if the player has gone elsewhere; otherwise some later fetch would
    // open the goals out of the blue.
    if (std::exchange(goals.activateGoalPanel, false) && isWaiting) flow->ShowScreen(DailyGoalUI::kOnMap);
    for (auto& value : goals.GoalsData.data.analytics)
      FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::daily_goal, value);
  };
  auto failed = [this](const CRestErrorResponse& reply) {
    // A failure is explained just to a player who was waiting for the goals to open. Other fetches
    // fail quietly.
    if (std::exchange(OfPlayer<Goals>().activateGoalPanel, false)) TellWhy(reply);
    onGoals();
    LoginManager::Instance()->AskAgain(reply, Handler(this, &RewardRequests::GetCurrentGoals));
  };
  Ask(KeepReply(this, &Goals::GoalsData, shown), {this, failed}, NetworkConstant::getCurrentGoals, "GET");
}

void RewardRequests::ClaimGoalRewards(int goalId, HandlerOf<const ClaimedGoal&> then) {
  auto claimed = [this, goalId, then](const CRestResponse& reply) {
    ClaimData claim;
    // The claim may have been granted even if its answer can't be read, so the balances and goals
    // are asked for instead of guessed.
    if (!ReadJson(reply.Data, claim)) return refreshGoalsAndProfile();
    auto& goals = OfPlayer<Goals>();
    goals.GoalsData.data.dailyGoals = claim.data.dailyGoals.dailyGoals;
    goals.GoalsData.data.goalsMilestone = claim.data.dailyGoals.goalsMilestone;
    Arrived();
    // The hold lasts until the reward has been shown. If the receiver is gone by now, nobody would
    // end it, so it ends here.
    auto hold = [&](const std::string& name, const Money& won) {
      Of<Purse>().BookAndHold(name, won);
      if (!then.IsAlive()) Of<Purse>().Release(name);
    };
    if (claim.data.dailyGoalsMilestone.claimed) {
      goals.DailyGoalMilestoneData = claim.data.dailyGoalsMilestone;
      hold(DailyGoalUI::kHeldChest, MoneyOf(goals.DailyGoalMilestoneData.rewards));
    }
    auto& all = goals.GoalsData.data.dailyGoals.goals;
    if (size_t(goalId) < all.size()) {
      ClaimedGoal won{goalId, all[size_t(goalId)], "goal " + std::to_string(all[size_t(goalId)].id)};
      // Fitting may leave less than the goal promised. Just that part is booked, and any
      // difference marks the energy as discarded.
      Money reward = MoneyOf(won.goal.rewards), given = Fitting(reward);
      won.isEnergyDiscarded = given != reward;
      hold(won.held, given);
      then(won);
    }
    onGoals();
  };
  auto failed = [this](const CRestErrorResponse& reply) {
    TellWhy(reply);
    refreshGoalsAndProfile();
  };
  Ask({this, claimed}, {this, failed}, NetworkConstant::claimGoalRewards, "POST",
      CGoalData{std::to_string(goalId), IdAt(goalId)});
}

void RewardRequests::ResetGoalWithID(int goalId, int level, int gems, HandlerOf<> then) {
  // The id is read now, while the place still refers to the list that the player sees.
  CUpdateGoal wish{std::to_string(goalId), std::to_string(level), std::to_string(gems), IdAt(goalId)};
  auto replaced = [this, gems, then] {
    Arrived();
    // The price is booked after the server has agreed, so a refusal costs nothing here. A price of
    // 10 books -10 gems, and 0 books nothing.
    if (gems) Of<Purse>().Book({.gems = -gems});
    then();
    onGoals();
  };
  auto refused = [this](const CRestErrorResponse& reply) {
    TellWhy(reply);
    refreshGoalsAndProfile();
  };
  Ask(KeepReply(this, &Goals::GoalsData, replaced), {this, refused}, NetworkConstant::updateGoal, "POST",
      wish);
}

// The balances first: whatever became of a request, they know.
void RewardRequests::refreshGoalsAndProfile() {
  LoginManager::Instance()->GetUserProfile();
  GetCurrentGoals();
}
