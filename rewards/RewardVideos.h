#pragma once

#include "app/SinceTold.h"
#include "net/Currencies.h"
#include "rewards/FreeRewards.h"

// The free reward and those for watched videos, as the server answered last: `OfPlayer<RewardVideos>()`.
struct RewardVideos {
  FreeRewards Free_Rewards;
  FreeRewardInfoData freeRewardInfoData;
  SinceTold sinceTold;
  bool isClaiming = false;         // nothing more can be tapped until the server has answered
  bool areOpenClaimsSent = false;  // what was earned while the server couldn't be told

  bool AreKnown() const { return !Free_Rewards.data.videoReward.watchReward.empty(); }
  // Milliseconds from now. A video may begin in the last second.
  int64_t UntilGift() const { return sinceTold.Left(Free_Rewards.data.videoReward.freeReward.remainTime); }
  int64_t UntilVideo() const { return sinceTold.Left(Free_Rewards.data.videoReward.watchTimeRem); }
  bool IsVideoReady() const { return UntilVideo() < 1000; }
  // The first link of the chain that isn't claimed, from 0; the chain's length when all are.
  int NextVideo() const;

  // Whether the free reward, or any video that is left today, brings that.
  bool AnyAdsRewrdAvailable(GACHA::CurrencyType currency) const;
  // Whether the next video, or the free reward, brings what is missing.
  bool CheckRewardAdsForInsufficientCurrencyPopup(InsufficientCurrencyType missing) const;

 private:
  bool HasGiftOf(GACHA::CurrencyType currency) const;
};
