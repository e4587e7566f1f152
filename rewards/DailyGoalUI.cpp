#include "rewards/DailyGoalUI.h"

#include <fmt/format.h>

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AppManager.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/Utils.h"
#include "engine/template/Templates.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/TimeSynchronizer.h"
#include "rewards/ChestReveal.h"
#include "rewards/Goals.h"
#include "rewards/RewardRequests.h"

COMPONENT(DailyGoalUI);
COMPONENT(GoalsButton);
COMPONENT(GoalsBackToMap);

namespace {

constexpr double kShowsClaimed = 0.7, kStarsFly = 1.1, kBarFills = 1;
constexpr int kTries = 3;

DailyGoals& Today() {
  return OfPlayer<Goals>().GoalsData.data;
}

}  // namespace

void DailyGoalUI::OnInstance() {
  chestInfoBtn->onClick += Handler(this, &DailyGoalUI::OpenChestInfo);
}

void DailyGoalUI::OnEnable() {
  if (Of<Templates>().showSamples) return;  // a designer looks at it alone
  isAsking = isRewarding = false;
  triesForNext = 0;
  toClaim.clear();
  RewardRequests::Instance()->onGoals += Handler(this, &DailyGoalUI::fetchGoals);
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &DailyGoalUI::OnSocket);
  StartGoalsTimer();
  CallEvery(0, 1, &DailyGoalUI::ShowTimer);
  fetchGoals();
  if (InternetReachability::Instance()->IsAvailable()) RewardRequests::Instance()->GetCurrentGoals();
}

void DailyGoalUI::OnDisable() {
  CancelCalls();
  ReplaceGoalPopup->Object().Hide();
  // A chest that wasn't shown yet waits for the next time, its contents don't.
  if (OfPlayer<Goals>().DailyGoalMilestoneData.claimed) Of<Purse>().Release(kHeldChest);
  if (auto requests = RewardRequests::Instance())
    requests->onGoals -= Handler(this, &DailyGoalUI::fetchGoals);
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions -= Handler(this, &DailyGoalUI::OnSocket);
}

void DailyGoalUI::OnFrame() {
  if (ReplaceGoalPopup->Object().IsShown() && Of<Input>().TakeBack()) ReplaceGoalPopup->closePopup();
}

void DailyGoalUI::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) RewardRequests::Instance()->refreshGoalsAndProfile();
}

// --- The goals ---

void DailyGoalUI::fetchGoals() {
  isAsking = false;
  auto& goals = Today().dailyGoals.goals;
  while (GoalsObj.size() < goals.size())
    GoalsObj.push_back(Of<Templates>().Copy<DailyGoal>("DailyGoal", *GoalsObj[0]->Object().Parent()));
  for (size_t i = 0; i < GoalsObj.size(); ++i) {
    GoalsObj[i]->Object().SetShown(i < goals.size());
    if (i < goals.size()) GoalsObj[i]->Init(goals[i], int(i));
  }
  if (!IsCallDue(&DailyGoalUI::setMilestoneSlider)) setMilestoneSlider();
  if (OfPlayer<Goals>().DailyGoalMilestoneData.claimed && !isRewarding) {
    isRewarding = true;
    CallLater(kStarsFly + kBarFills, &DailyGoalUI::ShowChest);
  }
  CancelCalls(&DailyGoalUI::AskNext);
  CallLater(toClaim.empty() ? kShowsClaimed : 0, &DailyGoalUI::AskNext);
}

void DailyGoalUI::CollectReward(int place) {
  toClaim.push_back(place);
  AskNext();
}

void DailyGoalUI::Swap(int place, int gems) {
  swap = {place, Today().dailyGoals.goals.at(size_t(place)).id, gems};
  GoalsObj.at(size_t(place))->Wait();
  AskNext();
}

// What the player has asked for, then the next goals in the places of claimed ones. Also of those whose
// answer never came: they would hold their places all day.
void DailyGoalUI::AskNext() {
  if (isAsking || isRewarding || !InternetReachability::Instance()->IsAvailable()) return;
  auto requests = RewardRequests::Instance();
  auto& goals = Today().dailyGoals.goals;
  int level = AppManager::Instance()->playerProfile->level;
  if (!toClaim.empty()) {
    int place = toClaim.front();
    toClaim.erase(toClaim.begin());
    isAsking = true;
    return requests->ClaimGoalRewards(place, Handler(this, &DailyGoalUI::OnClaimed));
  }
  // A video that was watched is worth more than one try.
  bool isThere = size_t(swap.place) < goals.size() && goals[size_t(swap.place)].id == swap.goal;
  if (isThere && swap.tries++ < (swap.gems ? 1 : kTries)) {
    isAsking = true;
    return requests->ResetGoalWithID(swap.place, level, swap.gems, Handler(this, &DailyGoalUI::OnReplaced));
  }
  swap = {};
  auto claimed = std::ranges::find(goals, true, &Goal::goalClaimed);
  if (claimed == goals.end()) return void(triesForNext = 0);
  if (++triesForNext > kTries) return;
  isAsking = true;
  requests->ResetGoalWithID(int(claimed - goals.begin()), level, 0);
}

void DailyGoalUI::OnClaimed(const ClaimedGoal& won) {
  triesForNext = 0;
  if (!Object().IsActive()) {  // the player has gone on
    Of<Purse>().Release(won.held);
    return Of<Purse>().Release(kHeldChest);
  }
  auto& cell = *GoalsObj.at(size_t(won.place));
  auto flights = ItemCollectAnimationManager::Instance();
  flights->ItemCollectionAnimation({.type = EItemCollectAnimation::Keys,
                                    .amount = won.goal.stars,
                                    .origin = cell.starIcon->WorldPosition(),
                                    .destination = starTrans1->WorldPosition()});
  flights->ItemCollectionAnimation(won.held, MoneyOf(won.goal.rewards),
                                   cell.RewardIcon->Object().WorldPosition(), {}, won.isEnergyDiscarded);
  playStarfillSFX = true;
  CallLater(kStarsFly, &DailyGoalUI::setMilestoneSlider);
  LoginManager::Instance()->GetUserProfile();

  using enum DAILYGOAL_PARAMETERS;
  constexpr DAILYGOAL_PARAMETERS kCollected[] = {
      daily_goal_easy_reward_collected, daily_goal_medium_reward_collected, daily_goal_hard_reward_collected};
  if (size_t(won.goal.difficulty) < std::size(kCollected))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::daily_goal, kCollected[won.goal.difficulty]);
  auto currency = CurrencyFromNumber(won.goal.rewards.type);
  if (currency && currency != GACHA::CurrencyType::BRICKS && !won.isEnergyDiscarded)
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(
        EarnedEventOf(*currency), GameEconomyKeyEvents::daily_goal, won.goal.rewards.value);
}

void DailyGoalUI::ReplaceGoal(int place) {
  ReplaceGoalPopup->Open(place);
}

void DailyGoalUI::OnReplaced() {
  if (std::exchange(swap, {}).gems == 0) ReplaceGoalPopup->increaseWatchcount();
  LoginManager::Instance()->GetUserProfile();
}

// --- The chest ---

void DailyGoalUI::setMilestoneSlider() {
  auto& stars = Today().goalsMilestone;
  chest->SetArt(std::string("chests/") + OfPlayer<Goals>().NextChest());
  if (stars.targetPoints > 0)
    FillTo(*DailyMilestoneFillBar, std::min(1.f, float(stars.achievedPoints) / float(stars.targetPoints)),
           kBarFills)
        .With(Ease::OutQuad);
  DailyMilestoneFillText->Set(
      fmt::format("{}/{}", std::min(stars.achievedPoints, stars.targetPoints), stars.targetPoints));
  if (std::exchange(playStarfillSFX, false))
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1,
                                             EGameSfx::DAILYGOAL_BAR_FILLING);
}

void DailyGoalUI::ShowChest() {
  auto& granted = OfPlayer<Goals>().DailyGoalMilestoneData;
  granted.claimed = false;
  Money won = MoneyOf(granted.rewards);
  Of<Purse>().Hold(kHeldChest, won);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::daily_goal,
                                   DAILYGOAL_PARAMETERS::chest_collected_daily_goal);
  ChestReveal{.won = won,
              .held = kHeldChest,
              .chest = OfPlayer<Goals>().NextChest(),
              .title = "goals.chest",
              .then = Handler(this, &DailyGoalUI::OnChestCollected)}
      .Show();
}

void DailyGoalUI::OnChestCollected() {
  isRewarding = false;
  RewardRequests::Instance()->GetCurrentGoals();
}

void DailyGoalUI::OpenChestInfo() {
  ScreenFlow::Instance()->ShowPopup(EPopup::DAILYGOALCHESTINFO);
}

// --- The time left ---

// Until one minute past one of the next day where the player lives.
void DailyGoalUI::StartGoalsTimer() {
  constexpr int64_t kFromMidnight = 90'060;
  int64_t now = TimeSynchronizer::Instance()->CurrentTimeStamp();
  DateTime local = Utils::FormattedUTC(double(now));
  endsAt = now + (kFromMidnight - (3600 * local.hour + 60 * local.minute + local.second)) * 1000;
}

void DailyGoalUI::ShowTimer() {
  int64_t left = (endsAt - TimeSynchronizer::Instance()->CurrentTimeStamp()) / 1000;
  if (left <= 0) {
    RewardRequests::Instance()->GetCurrentGoals();
    return StartGoalsTimer();
  }
  TimerText->Set(fmt::format("{:02}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60));
}

// --- On the map ---

void GoalsBackToMap::OnCreate() {
  Get<Button>()->onClick += {this, [] { Of<Input>().Back(); }};
}

void GoalsBackToMap::OnEnable() {
  if (auto header = GenericEconomyHeaderController::Instance()) header->ShowBalancesOnly();
}

void GoalsButton::OnCreate() {
  Get<FeatureButton>()->OnClick() += {this, [] {
                                        if (!MayOpen(Needs::Connection, "dailygoals")) return;
                                        OfPlayer<Goals>().activateGoalPanel = true;
                                        RewardRequests::Instance()->GetCurrentGoals();
                                      }};
}

void GoalsButton::OnEnable() {
  if (!Of<Templates>().showSamples) CallEvery(0, 1, &GoalsButton::ShowBadge);
}

void GoalsButton::ShowBadge() {
  Get<FeatureButton>()->SetBadge(OfPlayer<Goals>().CompletedDailyGoals());
}
