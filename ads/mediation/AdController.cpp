/*
 * Turns a wish for a kind of ad into calls on the networks' handlers. Requests go to each handler,
 * while showing goes through Find, which takes the first source in the configured order that holds
 * an ad. Showing a banner or an interstitial also asks for further supply. The banners map is the
 * shared state: Present fills an entry, HideBanner empties it and stops its switching, and OnFrame
 * and ResetAllAds go by it.
 */
#include "ads/mediation/AdController.h"

#include <algorithm>

#include "ads/facade/AdmobCMP.h"
#include "ads/mediation/RewardedVideoWait.h"
#include "ads/networks/AdmobHandler.h"
#include "ads/networks/UnityAdHandler.h"
#include "app/GameConfig.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/TimeSynchronizer.h"
#include "phone/AdConsent.h"

COMPONENT(AdController);

namespace {

constexpr double kSplashBannerStays = 4;
constexpr double kWaitsForSplashBanner = 3.5, kWaitsWithServer = 6;

const AdConfig& Config() {
  return TheConfig().ad;
}

}  // namespace

void AdController::OnInstance() {
  // The order matters: SwitchBannerRoutine takes the front one as the preferred network, and Find
  // tries them in this order within a placement.
  adHandlers = {&Object().Add<AdmobHandler>(), &Object().Add<UnityAdHandler>()};
  Object().Add<AdmobCMP>();
}

void AdController::OnStart() {
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &AdController::SocketConnected);
}

void AdController::OnFrame() {
  RewardedVideoWait::Instance()->TakeBackKey();
  // Who has just bought the game free of ads needn't leave the screen to be rid of the last one.
  if (CheckForNoAdsPurchase())
    for (auto& [type, banner] : banners) HideBanner(type);
}

void AdController::SocketConnected(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) RequestMissingAds();
}

bool AdController::CheckForNoAdsPurchase() {
  return ThePlayer().noAds != 0;
}

// A kind is left alone as soon as one source in its order holds an ad. Splash and app-open ads
// aren't in this list.
void AdController::RequestMissingAds() {
  for (AdType type : {AdType::BANNER, AdType::RECTANGLE, AdType::INTERSTITIAL, AdType::VIDEO})
    if (!IsAdAvailable(type)) LoadAd(type);
}

bool AdController::LoadAd(AdType type) {
  if (!Of<AdConsent>().AllowsAds() || !Of<Device>().hasNetwork) return false;
  // Videos are still loaded for players without ads, since they may watch them for a reward.
  if (type != AdType::VIDEO && CheckForNoAdsPurchase()) return false;
  bool hasAsked = false;
  // The |= has no short cut, so the second network is asked even if the first has already said
  // yes.
  for (auto& handler : adHandlers) hasAsked |= handler->LoadAd(type);
  return hasAsked;
}

void AdController::DestroyAds(AdType type) {
  for (auto& handler : adHandlers) handler->DestroyAds(type);
}

FoundAd AdController::Find(AdType type) const {
  return AdPriorities::GetAdHandler(type, Config(), adHandlers);
}

bool AdController::ShowBanner(AdType type) {
  if (!IsBanner(type) || CheckForNoAdsPurchase()) return false;
  FoundAd ad = Find(type);
  if (ad) Present(type, ad);
  // Asked for in either case: if nothing was found, there may be an ad next time, and if a lesser
  // source was shown, the better one gets another try.
  LoadAd(type);
  return bool(ad);
}

void AdController::Present(AdType type, FoundAd ad) {
  // Comes first, so that the old banner and its switching routine are gone before the entry is
  // filled again.
  HideBanner(type);
  Banner& banner = banners[type];
  banner.ad = ad;
  ad.handler->ShowAd(type, ad.placement);
  // Kept in the entry so that HideBanner can stop it; otherwise it could bring back a banner that
  // the screen has hidden.
  if (ad.placement != AdHandlerPlacements::AdmobHigh) banner.switching = SwitchBannerRoutine(type);
}

// Goes back to the preferred source as soon as that has an ad again.
Routine AdController::SwitchBannerRoutine(AdType type) {
  double interval = Config().banner_switch_interval;
  // An interval of zero or less turns switching off, and the lesser banner stays.
  if (interval <= 0) co_return;
  FoundAd preferred{adHandlers.front(), AdHandlerPlacements::AdmobHigh};
  // The preferred source is first looked at after one whole interval. LoadAd may be repeated each
  // round, because a place whose request is on its way doesn't ask twice.
  do {
    LoadAd(type);
    co_await Seconds(interval);
  } while (!preferred.handler->IsAdAvailable(type, preferred.placement));
  Present(type, preferred);
}

void AdController::HideBanner(AdType type) {
  Banner& banner = banners[type];
  // Emptying the entry while reading it makes a second call harmless: it finds no ad and only
  // stops the routine.
  if (FoundAd ad = std::exchange(banner.ad, {})) ad.handler->HideBanner(type);
  banner.switching.Stop();
}

void AdController::DestroyBanner(AdType type) {
  // Noted before HideBanner empties the entry, as the handler is still needed to destroy the ad.
  FoundAd shown = banners[type].ad;
  HideBanner(type);
  if (shown) shown.handler->DestroyAds(type);
  RequestMissingAds();
}

// Waits up to 6 seconds for the ad if the server can be reached, otherwise up to 3.5, and returns
// without a banner if none came. After showing one it lasts 4 seconds more and ends with the strip
// still up, so hiding it is left to others.
Routine AdController::ShowSplashBanner() {
  bool isWanted = Config().show_splash_banner == 1 && Of<Device>().Protected().GetInt("NoADS") == 0;
  if (!isWanted) co_return;
  if (!LoadAd(AdType::Banner_SPLASH) && !IsAdAvailable(AdType::Banner_SPLASH)) co_return;
  bool hasServer = InternetReachability::Instance()->IsReachable();
  double until = Of<Stage>().Time() + (hasServer ? kWaitsWithServer : kWaitsForSplashBanner);
  co_await Until(
      [this, until] { return IsAdAvailable(AdType::Banner_SPLASH) || Of<Stage>().Time() >= until; });
  if (!IsAdAvailable(AdType::Banner_SPLASH)) co_return;
  ShowBanner(AdType::Banner_SPLASH);
  co_await Seconds(kSplashBannerStays);
}

bool AdController::ShowInterstitial(InterstitialStatusEvent callback) {
  if (CheckForNoAdsPurchase()) return false;
  FoundAd ad = Find(AdType::INTERSTITIAL);
  if (ad) ad.handler->ShowAd(AdType::INTERSTITIAL, ad.placement, std::move(callback));
  // Possible while the first is still on the screen, because a place gives up its full-screen ad
  // before showing it.
  LoadAd(AdType::INTERSTITIAL);  // the next one
  return bool(ad);
}

bool AdController::CoversScreen() {
  auto ads = Instance();
  return ads && std::ranges::any_of(ads->adHandlers, [](auto& handler) { return handler->CoversScreen(); });
}

void AdController::ShowRewardedVideo(VideoStatusEvent callback) {
  RewardedVideoWait::Instance()->Ask(std::move(callback));
}

// Ads don't keep for ever: after a long time away they are asked for anew. One that is on the screen stays,
// since the game has made room for it.
void AdController::OnPause(bool paused) {
  int64_t now = TimeSynchronizer::GetCurrentTime().AsUtc();
  if (paused) {
    AppPausedTime = ToIso(now);
    return;
  }
  // The difference is in milliseconds: away from 12:00:00 to 12:05:00 gives 300000 / 1000 = 300
  // seconds.
  pauseDuration = double(now - DateTime::FromIso(AppPausedTime.Get())) / 1000;
  if (pauseDuration > Config().requestExpiretime) ResetAllAds(/*alsoShown=*/false);
}

void AdController::ResetAllAds(bool alsoShown) {
  Log::Info("[ADS] Reset All Ads");
  // Unless told otherwise, a kind whose banner is on the screen is passed over, and its spare ads
  // with it.
  for (AdType type : AllOf<AdType>())
    if (alsoShown || !banners[type].ad) DestroyAds(type);
  RequestMissingAds();
}
