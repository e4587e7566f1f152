/*
 * Connects the developers' buttons to the ad managers when the page starts. Interstitials and
 * videos report back through Say, which writes the latest status on the page; the other buttons
 * show no outcome there.
 */
#include "ads/facade/AdTools.h"

#include "ads/facade/AdsManager.h"
#include "ads/mediation/AdController.h"
#include "engine/template/Templates.h"

COMPONENT(AdTools);

void AdTools::OnStart() {
  // Binds each action to this component as its owner, as Handler does for methods.
  auto on = [this](Button& button, std::function<void()> act) {
    button.onClick += HandlerOf<>(this, std::move(act));
  };
  auto none = Placements_BannerAd::None;
  on(*btnAds, [this] { adPage->SetShown(!adPage->IsShown()); });
  on(*btnBanner, [=] { AdsManager::Instance()->ShowBanner(none); });
  on(*btnRectangle, [=] { AdsManager::Instance()->ShowBannerRect(none); });
  on(*btnHide, [=] { AdsManager::Instance()->Hidebanner(none); });
  // Without the time that players get between two of them.
  on(*btnInterstitial, [this] { AdController::Instance()->ShowInterstitial(Handler(this, &AdTools::Say)); });
  on(*btnVideo, [this] { AdsManager::Instance()->Show_RewardedVideo(Handler(this, &AdTools::Say)); });
  // Nothing shows them: one can be loaded, and dropped again.
  on(*btnAppOpen, [] {
    auto ads = AdController::Instance();
    // The cast drops LoadAd's result, because both branches of the conditional must have the same
    // type, here void.
    ads->IsAdAvailable(AdType::APP_OPEN) ? ads->DestroyAds(AdType::APP_OPEN)
                                         : void(ads->LoadAd(AdType::APP_OPEN));
  });
  on(*btnConsent, [] { AdController::Instance()->onClickPrivacyOptions(); });
}

void AdTools::OnFrame() {
  // Asked anew in every frame while the page is open, since loading finishes some time after the
  // tap. The label thus names what the next tap will do.
  if (adPage->IsShown())
    appOpen->Set(AdController::Instance()->IsAdAvailable(AdType::APP_OPEN) ? "Drop app-open"
                                                                           : "Load app-open");
}
