/*
 * Passes the wishes of screens on to AdController, after refusing those of players who see no ads;
 * rewarded videos go through without that question. What is kept here is timing.
 * nextInterstitialAt holds back the next full-screen ad, and focusedAt and wasTooSoon carry what
 * was noted at one focus or pause event over to the next. An interstitial has to be requested well
 * before it is shown, because showing never waits for loading.
 */
#include "ads/facade/AdsManager.h"

#include <algorithm>

#include "ads/mediation/AdController.h"
#include "ads/networks/OldWrappers.h"
#include "app/GameConfig.h"
#include "app/Scenes.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/ScreenPixels.h"
#include "engine/template/Templates.h"

COMPONENT(AdsManager);

namespace {

const AdConfig& Config() {
  return TheConfig().ad;
}

}  // namespace

bool AdsManager::Is_OnAds() const {
  return !AdController::CheckForNoAdsPurchase();
}

void AdsManager::Show_RewardedVideo(VideoStatusEvent callback) {
  AdController::Instance()->ShowRewardedVideo(std::move(callback));
}

// Only REWARDED gives true. CLOSED gives false without a toast, since that player did see a video;
// LOADING_TIMEOUT, for one, gives false with the toast.
bool AdsManager::IsRewarded(AdStatus outcome) {
  if (outcome != AdStatus::REWARDED && outcome != AdStatus::CLOSED)
    ToastManager::Instance()->ShowToast("Ads not available, Try later!");
  return outcome == AdStatus::REWARDED;
}

bool AdsManager::ShowBanner(Placements_BannerAd placement) {
  Log::Info("[ADS] banner for {}", NameOf(placement));
  return Is_OnAds() && AdController::Instance()->ShowBanner(AdType::BANNER);
}

bool AdsManager::ShowBannerRect(Placements_BannerAd placement) {
  Log::Info("[ADS] rectangle for {}", NameOf(placement));
  return Is_OnAds() && AdController::Instance()->ShowBanner(AdType::RECTANGLE);
}

// Takes down both kinds whatever the placement, and doesn't ask Is_OnAds, so a banner can also be
// hidden after the purchase.
void AdsManager::Hidebanner(Placements_BannerAd placement) {
  Log::Info("[ADS] no more banner for {}", NameOf(placement));
  AdController::Instance()->HideBanner(AdType::BANNER);
  AdController::Instance()->HideBanner(AdType::RECTANGLE);
}

void AdsManager::Request_Banner() {
  if (Is_OnAds()) AdController::Instance()->LoadAd(AdType::BANNER);
}

bool AdsManager::IsValidResolutionForBanner() const {
  Vec2 screen = Of<ScreenPixels>();
  // The list names the screens without room. Both sides must match exactly: an entry of 720 x 1280
  // rules out that screen but not 720 x 1560. An empty list rules out none.
  return std::ranges::none_of(TheConfig().bannerAdDeviceConfig.Resolutions, [&](auto& without) {
    return without.width == screen.x && without.height == screen.y;
  });
}

void AdsManager::Request_InterstitialAd(Placements_InterstitialRequest) {
  // LoadAd is false when nothing new was asked for, for instance because a request is still on its
  // way. A timer that is already running then stays as it is.
  if (!Is_OnAds() || !AdController::Instance()->LoadAd(AdType::INTERSTITIAL)) return;
  // One that isn't shown in time is asked for again.
  CancelCalls(&AdsManager::RequestAgain);
  // Zero or less sets no timer.
  if (int minutes = Config().requestExpiretime; minutes > 0)
    CallLater(minutes * 60, &AdsManager::RequestAgain);
}

bool AdsManager::Show_InterstitialAd(InterstitialStatusEvent callback) {
  double now = Of<Stage>().Time();
  if (!Is_OnAds() || now < nextInterstitialAt) return false;
  CancelCalls(&AdsManager::RequestAgain);
  // With a delay of 30, an ad asked for at 100 s makes calls before 130 s return false. The first
  // call of a run isn't held back, as the field starts at 0.
  nextInterstitialAt = now + Config().int_adtoad_delay;
  return AdController::Instance()->ShowInterstitial(std::move(callback));
}

// Whoever was away is left in peace for as long again, if the last ad wasn't long before.
void AdsManager::OnPause(bool paused) {
  double now = Of<Stage>().Time();
  if (paused)
    wasTooSoon = now < nextInterstitialAt;
  else if (wasTooSoon)
    nextInterstitialAt = now + AdController::Instance()->PauseDuration();
}

void AdsManager::OnFocus(bool focused) {
  double now = TheLoop().Now();
  // The work is done as the focus goes, if it was held for longer than the configured time.
  // Gaining it only notes the moment.
  bool isDue = !focused && !IsIn(EScene::Splash) && now - focusedAt > Config().requestExpiretime;
  if (focused) focusedAt = now;
  if (!isDue) return;
  AdController::Instance()->RequestMissingAds();
  if (!Config().adPriority.empty()) Request_RewardedVideo(Config().adPriority.front());
}

// 0 and 1 are the numbers used in adPriority; with another number nothing is asked for.
void AdsManager::Request_RewardedVideo(int priority) {
  if (priority == 0) return Ads_AdmobManager::Instance()->RequestAndLoadRewardedAd();
  if (priority == 1) Ads_UnityManager::Instance()->LoadRewardedAd();
}
