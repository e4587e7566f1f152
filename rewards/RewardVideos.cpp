/*
 * Answers from the last server reply which currency the free gift and the chain of videos can
 * bring. The broad question looks at all videos still unclaimed, the narrow one only at the next.
 */
#include "rewards/RewardVideos.h"

#include <algorithm>

int RewardVideos::NextVideo() const {
  auto& chain = Free_Rewards.data.videoReward.watchReward;
  return int(std::ranges::find(chain, false, &WatchReward::collect) - chain.begin());
}

bool RewardVideos::HasGiftOf(GACHA::CurrencyType currency) const {
  return UntilGift() == 0 && Free_Rewards.data.videoReward.freeReward.reward.type == int(currency);
}

bool RewardVideos::AnyAdsRewrdAvailable(GACHA::CurrencyType currency) const {
  return HasGiftOf(currency) ||
         std::ranges::any_of(Free_Rewards.data.videoReward.watchReward, [&](auto& watch) {
           return !watch.collect && watch.reward.type == int(currency);
         });
}

bool RewardVideos::CheckRewardAdsForInsufficientCurrencyPopup(InsufficientCurrencyType missing) const {
  auto currency = CurrencyOf(missing);
  if (HasGiftOf(currency)) return true;
  // The videos are watched one after the other, so only the next one counts.
  auto& chain = Free_Rewards.data.videoReward.watchReward;
  // NextVideo gives the chain's length when all are claimed or there are none, so the bound has to
  // be checked before the access.
  size_t next = size_t(NextVideo());
  return next < chain.size() && chain[next].reward.type == int(currency);
}
