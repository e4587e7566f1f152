/*
 * Keeps the older ad entry points answering. setAdsKeys picks the reward unit by useTestIds and
 * hands the second network's game id to the Unity wrapper if there is one; LoadRewardedAd holds on
 * to a single video.
 */
#include "ads/networks/OldWrappers.h"

#include "base/Log.h"
#include "engine/template/Templates.h"
#include "net/ServerTypes.h"
#include "phone/AdConsent.h"
#include "phone/AdNetwork.h"

COMPONENT(Ads_AdmobManager);
COMPONENT(Ads_UnityManager);

void Ads_AdmobManager::setAdsKeys(const CAdsData& ids) {
  RewardAdUnitId = ids.useTestIds ? ids.RewardAdUnitTestId : ids.RewardAdUnitId_High;
  if (auto second = Ads_UnityManager::Instance()) second->gameIdUnity = ids.SecondNetworkGameId;
}

void Ads_AdmobManager::RequestAndLoadRewardedAd() const {
  Log::Info("[ADS] {} is left to AdController", RewardAdUnitId);
}

// A video already held, or missing consent, ends the call before the network is asked.
void Ads_UnityManager::LoadRewardedAd() {
  if (rewardedVideo || !Of<AdConsent>().AllowsAds()) return;
  Of<AdNetworks>().second.Load(AdFormat::Video, "rewardedVideo",
                               [self = Ref<Ads_UnityManager>(this)](auto ad, const std::string&) {
                                 if (self) self->rewardedVideo = std::move(ad);
                               });
}
