/*
 * Serves one request for a video at a time. Ask starts AdLoadingRoutine, which looks for an ad at
 * a steady rate and moves the loader on until one is found or the time is up. A found ad is shown
 * and its outcome comes back through OnOutcome; after a vain wait the retry button starts the
 * routine again and the close button ends the request. These ways out meet in Finish, which stops
 * the routine, hides the loader and tells whoever asked.
 */
#include "ads/mediation/RewardedVideoWait.h"

#include "ads/mediation/AdController.h"
#include "ads/mediation/AdHandler.h"
#include "app/GameConfig.h"
#include "app/RefuseBackKey.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "phone/AdConsent.h"

COMPONENT(RewardedVideoWait);

namespace {

// Where the configuration has no sensible ones.
constexpr double kTimeOut = 10, kCheckRate = 0.5;
constexpr double kSaysOfflineAfter = 0.5;

double Sensible(double configured, double otherwise) {
  return configured > 0 ? configured : otherwise;
}

}  // namespace

void RewardedVideoWait::OnInstance() {
  rewardAdRetryButton->onClick += Handler(this, &RewardedVideoWait::OnRetry);
  rewardAdCloseButton->onClick += Handler(this, &RewardedVideoWait::OnAdRetryClose);
  loader->Hide();
}

void RewardedVideoWait::Ask(VideoStatusEvent newCallback) {
  // While a video is playing, the newcomer is refused and the running request keeps its callback.
  if (isOnScreen) return newCallback(AdStatus::FAILED_TO_SHOW);
  // One that only waits is told CLOSED before its callback is replaced, so it isn't left without
  // an answer.
  Finish(AdStatus::CLOSED);
  callback = std::move(newCallback);
  OnRetry();
}

void RewardedVideoWait::OnRetry() {
  adLoadingRoutine.Stop();
  adLoadingRoutine = AdLoadingRoutine();
}

void RewardedVideoWait::OnAdRetryClose() {
  if (loader->IsActive()) Finish(AdStatus::LOADING_TIMEOUT);
}

void RewardedVideoWait::TakeBackKey() {
  if (!loader->IsActive() || !Of<Input>().TakeBack()) return;
  // During the wait the key is refused; once the buttons are there it does the same as the close
  // button.
  if (!LoaderActive()) return OnAdRetryClose();
  RefuseBackKey();
}

Routine RewardedVideoWait::AdLoadingRoutine() {
  auto& config = TheConfig().ad;
  double timeOut = Sensible(config.adLoadingTimeOut, kTimeOut);
  double checkRate = Sensible(config.adLoadingcheckRate, kCheckRate);
  // Where no ads may be asked for, there is nothing to wait for.
  if (!Of<AdConsent>().AllowsAds()) timeOut = 0;
  // With 10 seconds and a rate of 0.5 there are 20 tries, at 0 to 9.5 seconds, showing 0 to 95
  // percent. The loop itself never reaches 100, which is kept for a wait in vain. A time of 0
  // skips the loop, so the buttons appear at once.
  for (double waited = 0; waited < timeOut; waited += checkRate) {
    if (ShowLoadVideoAd()) co_return;
    RewardedAdUpdateLoader(int(waited / timeOut * 100));
    co_await Seconds(checkRate);
  }
  RewardedAdUpdateLoader(100);
}

bool RewardedVideoWait::ShowLoadVideoAd() {
  auto controller = AdController::Instance();
  FoundAd ad = controller->Find(AdType::VIDEO);
  if (!ad) {
    // Called at each check, but a place with a request on its way doesn't send another.
    controller->LoadAd(AdType::VIDEO);
    return false;
  }
  // Set before ShowAd, which can report a failure before it returns. Set afterwards, it would undo
  // the reset in OnOutcome, and each later Ask would be refused.
  isOnScreen = true;
  loader->Hide();
  ad.handler->ShowAd(AdType::VIDEO, ad.placement, Handler(this, &RewardedVideoWait::OnOutcome));
  return true;
}

void RewardedVideoWait::RewardedAdUpdateLoader(int percent) {
  bool isInVain = percent == 100;
  loader->Show();
  loaderAnim->SetShown(!isInVain);
  // LoaderActive reads from this button whether the wait is still on, so it must be shown only
  // when the wait has failed.
  rewardAdRetryButton->Object().SetShown(isInVain);
  rewardAdCloseButton->Object().SetShown(isInVain);
  rewardAdLoaderText->Set(isInVain ? "" : std::to_string(percent) + "%");
  rewardAdFailedText->SetTerm(isInVain ? "992" : "993");
}

void RewardedVideoWait::OnOutcome(AdStatus status) {
  isOnScreen = false;
  AdController::Instance()->LoadAd(AdType::VIDEO);  // so that the next one needn't wait
  if (status != AdStatus::FAILED_TO_SHOW) TellIfOffline();
  Finish(status);
}

Routine RewardedVideoWait::TellIfOffline() {
  co_await Seconds(kSaysOfflineAfter);
  if (!InternetReachability::Instance()->IsReachable())
    ToastManager::Instance()->ShowToast("Something went wrong, Try again later!");
}

void RewardedVideoWait::Finish(AdStatus status) {
  adLoadingRoutine.Stop();
  loader->Hide();
  // The callback is taken out before it is called. So it is heard once, and a handler that asks
  // for another video at once doesn't have its new callback wiped.
  std::exchange(callback, {})(status);
}
