// What the application knows of the player's rewards: those of the login calendar, and those that wait to be
// collected when something runs short.
#include <algorithm>

#include "app/AppManager.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "base/Log.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/RestAPI.h"

namespace {

// The free reward counts once its remaining time is exactly 0. The currency is compared by number,
// since the record holds the type as an int.
bool IsReady(const FreeReward& reward, GACHA::CurrencyType currency) {
  return reward.remainTime == 0 && reward.reward.type == int(currency);
}

}  // namespace

// Copies the login calendar into dailyreward. Without a streak or with an empty calendar the
// earlier data stays as it is.
void AppManager::SetDailyRewardData() {
  if (!loginStreak || loginStreak->data.loginReward.empty()) return;
  auto& days = loginStreak->data.loginReward;
  dailyreward.Reward.clear();
  for (auto& day : days) dailyreward.Reward.push_back(day.Reward);
  dailyreward.Day = loginStreak->data.bonusStreak;
  // bonusStreak serves as an index from 0: with seven days, 6 is the last that fits. For a value
  // outside, the rewards and Day are already replaced, while ShowChest and Discard keep what they
  // had.
  if (dailyreward.Day < 0 || dailyreward.Day >= int(days.size())) return;
  dailyreward.ShowChest = days[size_t(dailyreward.Day)].ShowChest;
  dailyreward.Discard = days[size_t(dailyreward.Day)].Discard;
}

// Here an uncollected video counts wherever it stands in the list, unlike in
// CheckRewardAdsForInsufficientCurrencyPopup, which looks at the next one alone.
bool AppManager::AnyAdsRewrdAvailable(GACHA::CurrencyType currency) const {
  auto& rewards = Free_Rewards.data.videoReward;
  return IsReady(rewards.freeReward, currency) || std::ranges::any_of(rewards.watchReward, [&](auto& watch) {
           return !watch.collect && watch.reward.type == int(currency);
         });
}

bool AppManager::CheckRewardAdsForInsufficientCurrencyPopup(InsufficientCurrencyType missing) const {
  auto& rewards = Free_Rewards.data.videoReward;
  auto currency = CurrencyOf(missing);
  if (IsReady(rewards.freeReward, currency)) return true;
  // The videos are watched one after the other, so only the next one counts.
  auto next = std::ranges::find(rewards.watchReward, false, &WatchReward::collect);
  // With the first two videos collected, the third decides, even if a fourth would bring the right
  // currency. When all are collected there is no next one and the answer is no.
  return next != rewards.watchReward.end() && next->reward.type == int(currency);
}

bool AppManager::StarMilestoneRewrdAvailable(const std::string& type) const {
  for (auto& milestone : StarMilestone.data) {
    // A milestone out of reach is skipped and doesn't end the search, so the list needs no order
    // by stars.
    if (playerProfile->stars < milestone.starLevel) continue;
    for (auto& reward : milestone.rewards)
      if (!reward.claimed && reward.type == type) return true;
  }
  return false;
}

// A goal counts when its target is reached or passed, its reward is unclaimed and that reward is
// of the asked type. All three must hold for the same goal.
bool AppManager::DailyGoalRewrdAvailable(DailyGoalRewardType type) const {
  return std::ranges::any_of(GoalsData.data.dailyGoals.goals, [&](auto& goal) {
    return goal.targetAchieved >= goal.target && !goal.goalClaimed && goal.rewards.type == int(type);
  });
}

int AppManager::GetBankLevel() const {
  Unbuilt("MapAPIController.bankData");
  return 0;
}

bool AppManager::BankHavingCoinsToCollect() const {
  Unbuilt("MapAPIController.bankData");
  return false;
}

bool AppManager::CanRaidIsPossible() const {
  Unbuilt("MapAPIController.shipData");
  return false;
}

// Asks the server for the free energy unless the connection or the profile rules it out. The reply
// comes later, so performAction is kept in actionToDO, where afterCollectingFreeEnergy finds it.
void AppManager::ClaimFreeEnergyRewards(const std::string& performAction) {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  if (!playerProfile->claimFreeEnergy) return Log::Info("Player Don't have Free Energy");
  actionToDO = performAction;
  RestAPI::Call(NetworkConstant::claim_free_energy_rewards, "POST", Handler(this, &AppManager::OnFreeEnergy),
                Handler(this, &AppManager::OnNoFreeEnergy));
}

// The server has credited it; the profile brings the new balance.
void AppManager::OnFreeEnergy(const CRestResponse&) {
  comeFromInsufficintPopup = showFreeEnergyButton = false;
  // Lets the next afterCollectingFreeEnergy act; without it that method returns at once.
  FreeEnergyRewardsSuccess = true;
  LoginManager::Instance()->GetUserProfile();
}

void AppManager::OnNoFreeEnergy(const CRestErrorResponse& reply) {
  // Only status 400 is told to the player; other failures go to the log.
  if (reply.Status == 400) return ToastManager::Instance()->ShowToast("Free Energy is not Available");
  Log::Warning("free energy wasn't claimed: {} {}", reply.Status, reply.Problem);
}

void AppManager::afterCollectingFreeEnergy() {
  // Reading the flag also clears it, so one successful claim is followed up once, however often
  // this is called.
  if (!std::exchange(FreeEnergyRewardsSuccess, false)) return;
  auto flow = ScreenFlow::Instance();
  // An open popup is closed and the call ends there, without a look at actionToDO.
  if (flow->IsPopActive()) return flow->closeLastPopup();
  if (actionToDO == "gotocity") Unbuilt("InsufficientPopup.gotoCity");
}

void AppManager::ShowDiceClaimReward() {
  dailyRewardActive = true;
  Unbuilt("EquipmentDataRoot.GetEquipmentData");  // one that has run out is put down
  Unbuilt("ItemCollectAnimationManager.itemAnimating");
  ScreenFlow::Instance()->ShowPopup(EPopup::LIMITED_TIME_DICE_UNLOCK_POPUP);
}
