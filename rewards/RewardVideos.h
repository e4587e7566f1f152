#pragma once

#include "app/Currencies.h"
#include "rewards/FreeRewards.h"

// The free reward and those for watched videos, as the server answered last: `OfPlayer<RewardVideos>()`.
struct RewardVideos {
  FreeRewards Free_Rewards;
  FreeRewardInfoData freeRewardInfoData;
  bool areOpenClaimsSent = false;  // what was earned while the server couldn't be told

  bool AnyAdsRewrdAvailable(GACHA::CurrencyType currency) const;
  // Whether the next video, or the free reward, brings what is missing.
  bool CheckRewardAdsForInsufficientCurrencyPopup(InsufficientCurrencyType missing) const;
};
