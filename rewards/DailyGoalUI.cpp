/*
 * Runs the panel of the day's goals and the map button that leads to it. Taps are noted first,
 * claims in toClaim and a swap in swap; AskNext then sends one request, for claims first, then the
 * swap, then new goals in claimed places. The onGoals signal runs fetchGoals, which redraws the
 * cells and schedules AskNext again, so the queue empties step by step. Once a chest is granted,
 * isRewarding halts these requests until OnChestCollected.
 */
#include "rewards/DailyGoalUI.h"

#include <fmt/format.h>

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "chests/ChestReveal.h"
#include "engine/template/Templates.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/Goals.h"
#include "rewards/RewardRequests.h"

COMPONENT(DailyGoalUI);
COMPONENT(GoalsButton);

namespace {

constexpr double kShowsClaimed = 0.7, kStarsFly = 1.1, kBarFills = 1, kStarSwells = 0.14;
constexpr int kTries = 3;
constexpr double kAsksEvery = 10;  // seconds; at midnight all phones ask at the same moment

DailyGoals& Today() {
  return OfPlayer<Goals>().GoalsData.data;
}

void Report(const ClaimedGoal& won) {
  using enum DAILYGOAL_PARAMETERS;
  constexpr DAILYGOAL_PARAMETERS kCollected[] = {
      daily_goal_easy_reward_collected, daily_goal_medium_reward_collected, daily_goal_hard_reward_collected};
  // Cast to size_t, a negative difficulty becomes huge, so it is left out just like 3 or more.
  if (size_t(won.goal.difficulty) < std::size(kCollected))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::daily_goal, kCollected[won.goal.difficulty]);
  if (!won.isEnergyDiscarded)
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(GameEconomyKeyEvents::daily_goal,
                                                     MoneyOf(won.goal.rewards));
}

}  // namespace

void DailyGoalUI::OnInstance() {
  chestInfoBtn->onClick += Handler(this, &DailyGoalUI::OpenChestInfo);
}

void DailyGoalUI::OnEnable() {
  if (Of<Templates>().showSamples) return;  // a designer looks at it alone
  // toClaim starts empty, but swap is kept: one that is still open is taken up again by the
  // AskNext that fetchGoals schedules.
  isRewarding = false;
  triesToClaim = triesForNext = 0;
  toClaim.clear();
  RewardRequests::Instance()->onGoals += Handler(this, &DailyGoalUI::fetchGoals);
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &DailyGoalUI::OnSocket);
  CallEvery(0, 1, &DailyGoalUI::ShowTimer);
  DailyMilestoneFillBar->SetFill(OfPlayer<Goals>().PartOfChest());
  // What is known already is drawn first, online or not; the answer to the request below draws it
  // again.
  fetchGoals();
  if (InternetReachability::Instance()->IsReachable()) RewardRequests::Instance()->GetCurrentGoals();
}

void DailyGoalUI::OnDisable() {
  // This drops a pending ShowChest too. Its claimed flag stays true until ShowChest runs, so the
  // fetchGoals of the next OnEnable schedules it anew.
  CancelCalls();
  ReplaceGoalPopup->Object().Hide();
  // A chest that wasn't shown yet waits for the next time, its contents don't.
  if (OfPlayer<Goals>().DailyGoalMilestoneData.claimed) Of<Purse>().Release(kHeldChest);
  // Instance() is tested here, unlike in OnEnable: a singleton that is already gone would
  // otherwise be dereferenced.
  if (auto requests = RewardRequests::Instance())
    requests->onGoals -= Handler(this, &DailyGoalUI::fetchGoals);
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions -= Handler(this, &DailyGoalUI::OnSocket);
}

void DailyGoalUI::OnFrame() {
  if (ReplaceGoalPopup->Object().IsShown() && Of<Input>().TakeBack()) ReplaceGoalPopup->closePopup();
}

// Meanwhile the day has gone on, and the countdown hasn't.
void DailyGoalUI::OnPause(bool paused) {
  if (!paused && IsActive()) RewardRequests::Instance()->GetCurrentGoals();
}

void DailyGoalUI::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) RewardRequests::Instance()->refreshGoalsAndProfile();
}

// --- The goals ---

void DailyGoalUI::fetchGoals() {
  auto& goals = Today().dailyGoals.goals;
  // Cells are added but not removed: 3 goals with 2 cells make one copy beside the first, which
  // the template must provide. Spare cells are hidden below.
  while (GoalsObj.size() < goals.size())
    GoalsObj.push_back(Of<Templates>().Copy<DailyGoal>("DailyGoal", *GoalsObj[0]->Object().Parent()));
  for (size_t i = 0; i < GoalsObj.size(); ++i) {
    GoalsObj[i]->Object().SetShown(i < goals.size());
    if (i >= goals.size()) continue;
    GoalsObj[i]->Init(goals[i], int(i));
    // Init has just drawn the goal as if nothing were under way, so one whose claim or swap is
    // still open must be set waiting again.
    if (goals[i].id == swap.goal || std::ranges::count(toClaim, goals[i].id)) GoalsObj[i]->Wait();
  }
  ReplaceGoalPopup->OnGoals();
  // After a claim the bar is due to move when the stars land; drawing it now would fill it before
  // they arrive.
  if (!IsCallDue(&DailyGoalUI::setMilestoneSlider)) setMilestoneSlider();
  // isRewarding is set now, not when the chest opens 2.1 seconds later (1.1 for the stars, 1 for
  // the bar). Otherwise another answer in between would schedule a second chest, and AskNext would
  // go on asking.
  if (OfPlayer<Goals>().DailyGoalMilestoneData.claimed && !isRewarding) {
    isRewarding = true;
    CallLater(kStarsFly + kBarFills, &DailyGoalUI::ShowChest);
  }
  // Cancelling first leaves one AskNext pending, however many answers come in quick succession.
  // With no claim waiting it is delayed by 0.7 seconds, so that a claimed goal is seen before
  // another replaces it.
  CancelCalls(&DailyGoalUI::AskNext);
  CallLater(toClaim.empty() ? kShowsClaimed : 0, &DailyGoalUI::AskNext);
}

// The id is queued and not the place, since a later list can have another goal there. If AskNext
// can't send now, the id stays queued for the next round.
void DailyGoalUI::CollectReward(int place) {
  toClaim.push_back(Today().dailyGoals.goals.at(size_t(place)).id);
  AskNext();
}

void DailyGoalUI::Swap(int place, int gems) {
  swap = {place, Today().dailyGoals.goals.at(size_t(place)).id, gems};
  GoalsObj.at(size_t(place))->Wait();
  AskNext();
}

void DailyGoalUI::AskNext() {
  // Returning here loses nothing: toClaim and swap keep their contents, and the next fetchGoals or
  // tap leads here again.
  if (OfPlayer<Goals>().asked || isRewarding || !InternetReachability::Instance()->IsReachable()) return;
  if (!toClaim.empty()) return AskForReward();
  if (swap.goal) return AskForSwap();
  AskForNewGoals();
}

void DailyGoalUI::AskForReward() {
  auto& goals = Today().dailyGoals.goals;
  auto goal = std::ranges::find(goals, toClaim.front(), &Goal::id);
  // The count is compared before it is raised, so 0, 1 and 2 let three requests through and the
  // fourth call gives the goal up. A goal that has left the list is dropped at once. fetchGoals
  // then ends its waiting look and schedules the next claim.
  if (goal == goals.end() || triesToClaim++ >= kTries) {
    toClaim.erase(toClaim.begin());
    triesToClaim = 0;
    return fetchGoals();
  }
  // The place is worked out from the current list, as the goal may have moved since it was tapped.
  RewardRequests::Instance()->ClaimGoalRewards(int(goal - goals.begin()),
                                               Handler(this, &DailyGoalUI::OnClaimed));
}

// A video that was watched is worth more than one try.
void DailyGoalUI::AskForSwap() {
  auto& goals = Today().dailyGoals.goals;
  // Another id in that place means that the swap has happened or the list has changed, so there is
  // nothing left to ask.
  bool isThere = size_t(swap.place) < goals.size() && goals[size_t(swap.place)].id == swap.goal;
  // With gems the second call gives up, with a video the fourth.
  if (!isThere || swap.tries++ >= (swap.gems ? 1 : kTries)) {
    swap = {};
    return fetchGoals();
  }
  RewardRequests::Instance()->ResetGoalWithID(swap.place, ThePlayer().level, swap.gems,
                                              Handler(this, &DailyGoalUI::OnReplaced));
}

// Also for claimed ones whose answer never came: they would hold their places all day.
void DailyGoalUI::AskForNewGoals() {
  auto& goals = Today().dailyGoals.goals;
  auto claimed = std::ranges::find(goals, true, &Goal::goalClaimed);
  // No claimed goal is left, so the next one starts with all its tries.
  if (claimed == goals.end()) return void(triesForNext = 0);
  // After three requests without success this stays quiet, until a claim, a replacement, a list
  // without claimed goals or a new OnEnable resets the count.
  if (++triesForNext > kTries) return;
  RewardRequests::Instance()->ResetGoalWithID(int(claimed - goals.begin()), ThePlayer().level, 0,
                                              {this, [this] { triesForNext = 0; }});
}

void DailyGoalUI::OnClaimed(const ClaimedGoal& won) {
  triesToClaim = triesForNext = 0;
  // This removes every entry with that id, so a goal tapped twice isn't claimed again.
  std::erase(toClaim, won.goal.id);
  // No flight can start from a hidden panel, so what was held for it is let go here, the chest's
  // contents included.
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
  // setMilestoneSlider takes this flag and clears it, so the sound and the swelling star follow a
  // claim and not an ordinary redraw.
  playStarfillSFX = true;
  CallLater(kStarsFly, &DailyGoalUI::setMilestoneSlider);
  LoginManager::Instance()->GetUserProfile();
  Report(won);
}

void DailyGoalUI::ReplaceGoal(int place) {
  ReplaceGoalPopup->Open(place);
}

void DailyGoalUI::OnReplaced() {
  // swap is emptied before anything else, so the goal no longer counts as waiting; the copy still
  // tells the place and whether gems were paid. 0 gems means a video, which is then counted.
  auto swapped = std::exchange(swap, {});
  if (swapped.gems == 0) ReplaceGoalPopup->increaseWatchcount(swapped.place);
  LoginManager::Instance()->GetUserProfile();
}

// --- The chest ---

void DailyGoalUI::setMilestoneSlider() {
  auto& goals = OfPlayer<Goals>();
  auto& stars = goals.GoalsData.data.goalsMilestone;
  chest->SetArt(std::string("chests/") + goals.NextChest());
  chestDone->SetShown(goals.AreChestsOpened());
  FillTo(*DailyMilestoneFillBar, goals.PartOfChest(), kBarFills).With(Ease::OutQuad);
  // Surplus stars are cut off: 12 of 10 show as "10/10".
  DailyMilestoneFillText->Set(
      fmt::format("{}/{}", std::min(stars.achievedPoints, stars.targetPoints), stars.targetPoints));
  if (!std::exchange(playStarfillSFX, false)) return;
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::DAILYGOAL_BAR_FILLING);
  ScaleTo(*starTrans1, 1.35f, kStarSwells).With(Ease::OutQuad);
  // The star grows for 0.14 seconds, then shrinks back for 0.28, starting when the growth ends.
  ScaleTo(*starTrans1, 1, 2 * kStarSwells).With(Ease::OutBack).After(kStarSwells);
}

void DailyGoalUI::ShowChest() {
  auto& granted = OfPlayer<Goals>().DailyGoalMilestoneData;
  // Cleared first, so that a later fetchGoals doesn't open the chest twice and OnDisable no longer
  // releases what the reveal now looks after.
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
  // AskNext was blocked while the chest was open; the answer to this runs fetchGoals, which sets
  // the queue going again.
  RewardRequests::Instance()->GetCurrentGoals();
}

void DailyGoalUI::OpenChestInfo() {
  auto info = ScreenFlow::Instance()->ShowPopup(EPopup::DAILYGOALCHESTINFO);
  // The rays are hidden after this test because only the popup's onClosed brings them back.
  if (!info) return;
  raysVFXObj->Hide();
  info->Get<PopupLinker>()->onClosed += {this, [this](EPopup) { raysVFXObj->Show(); }};
}

// --- The time left ---

// The server's day, whatever the phone's clock says: when it is over, the goals are new.
void DailyGoalUI::ShowTimer() {
  auto& goals = OfPlayer<Goals>();
  if (!goals.AreKnown()) return TimerText->Set("");
  int64_t left = goals.Left();
  // 3725 seconds give "01:02:05".
  TimerText->Set(fmt::format("{:02}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60));
  // While time is left the wait is reset, so the first request goes out as soon as the day ends.
  // If the answer still has no time left, the next follows 10 seconds later at the earliest.
  if (left > 0) return void(asksAgainAt = 0);
  double now = Of<Stage>().Time();
  if (now < asksAgainAt || goals.asked || !InternetReachability::Instance()->IsReachable()) return;
  asksAgainAt = now + kAsksEvery;
  RewardRequests::Instance()->GetCurrentGoals();
}

// --- On the map ---

void GoalsButton::OnCreate() {
  Get<FeatureButton>()->OnClick() += {this, [] { Open(); }};
}

void GoalsButton::Open() {
  if (TellIfOffline() || !MayOpen(Needs::Connection, "dailygoals")) return;
  // Set before the request, so that the flag is there when the answer comes. Nothing is opened
  // here directly.
  OfPlayer<Goals>().activateGoalPanel = true;
  RewardRequests::Instance()->GetCurrentGoals();
}

void GoalsButton::OnEnable() {
  // The badge is counted afresh every second, so it needs no handler on onGoals.
  if (!Of<Templates>().showSamples) CallEvery(0, 1, &GoalsButton::ShowBadge);
}

void GoalsButton::ShowBadge() {
  Get<FeatureButton>()->SetBadge(OfPlayer<Goals>().CompletedDailyGoals());
}
