#include "rewards/RewardVideos.h"

#include <algorithm>

namespace {

bool IsReady(const FreeReward& reward, GACHA::CurrencyType currency) {
  return reward.remainTime == 0 && reward.reward.type == int(currency);
}

}  // namespace

bool RewardVideos::AnyAdsRewrdAvailable(GACHA::CurrencyType currency) const {
  auto& rewards = Free_Rewards.data.videoReward;
  return IsReady(rewards.freeReward, currency) || std::ranges::any_of(rewards.watchReward, [&](auto& watch) {
           return !watch.collect && watch.reward.type == int(currency);
         });
}

bool RewardVideos::CheckRewardAdsForInsufficientCurrencyPopup(InsufficientCurrencyType missing) const {
  auto& rewards = Free_Rewards.data.videoReward;
  auto currency = CurrencyOf(missing);
  if (IsReady(rewards.freeReward, currency)) return true;
  // The videos are watched one after the other, so only the next one counts.
  auto next = std::ranges::find(rewards.watchReward, false, &WatchReward::collect);
  return next != rewards.watchReward.end() && next->reward.type == int(currency);
}
