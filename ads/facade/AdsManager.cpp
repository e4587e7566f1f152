#include "ads/facade/AdsManager.h"

#include "app/AppManager.h"
#include "app/Unbuilt.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(AdsManager);

bool AdsManager::Is_OnAds() const {
  auto app = AppManager::Instance();
  return app && app->playerProfile && app->playerProfile->noAds == 0;
}

void AdsManager::Show_RewardedVideo(VideoStatusEvent callback) {
  Unbuilt("AdController.ShowRewardedVideo");
  callback(AdStatus::FAILED_TO_SHOW);
}

void AdsManager::ShowBanner(Placements_BannerAd) {
  Unbuilt("AdController.ShowBanner");
}

void AdsManager::ShowBannerRect(Placements_BannerAd) {
  Unbuilt("AdController.ShowBanner");
}

void AdsManager::Hidebanner(Placements_BannerAd) {
  Unbuilt("AdController.HideBanner");
}

void AdsManager::Request_Banner() {
  Unbuilt("AdController.RequestBanner");
}

bool AdsManager::IsValidResolutionForBanner() const {
  return true;
}

void AdsManager::Request_InterstitialAd(Placements_InterstitialRequest, bool) {
  Unbuilt("AdController.RequestInterstitial");
}

void AdsManager::Show_InterstitialAd(InterstitialStatusEvent) {
  Unbuilt("AdController.ShowInterstitial");
}
