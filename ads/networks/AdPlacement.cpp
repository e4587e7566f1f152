/*
 * Keeps one ad unit supplied. Request sends for an ad, OnLoaded stores the answer, and Show hands
 * the ad out. The counter requests ties an answer to its request: both a newer request and Destroy
 * raise it, and an answer with an older number is dropped.
 */
#include "ads/networks/AdPlacement.h"

#include "base/Log.h"
#include "engine/Engine.h"

namespace {

// In seconds. A request made at 100 blocks further ones until 160; after that the network is taken
// not to answer, and a new one may go out.
constexpr double kNetworksAnswerWithin = 60;
constexpr double kAppOpenAdsKeep = 4 * 3600;

AdFormat FormatOf(AdType type) {
  switch (type) {
    case AdType::BANNER:
    case AdType::Banner_SPLASH:
      return AdFormat::Banner;
    case AdType::RECTANGLE:
      return AdFormat::Rectangle;
    case AdType::VIDEO:
      return AdFormat::Video;
    default:
      return AdFormat::Page;
  }
}

}  // namespace

bool AdPlacement::Request() {
  double now = TheLoop().Now();
  bool isOnItsWay = adStatus == AdStatus::REQUESTED && now < requestedAt + kNetworksAnswerWithin;
  if (isOnItsWay || IsAdAvailable()) return false;
  adStatus = AdStatus::REQUESTED;
  requestedAt = now;
  network.Load(FormatOf(type), adUnitId,
               [self = weak_from_this(), request = ++requests](auto loaded, auto& error) {
                 // The answer can come after this place is gone, so the callback holds it weakly
                 // and does nothing then.
                 auto place = self.lock();
                 if (place && place->requests == request) place->OnLoaded(std::move(loaded), error);
               });
  return true;
}

// No ad and no error either is a failure too.
void AdPlacement::OnLoaded(std::shared_ptr<NetworkAd> loaded, const std::string& error) {
  if (!loaded) Log::Info("[ADS] no {} for {}: {}", NameOf(type), adUnitId, error);
  adStatus = loaded ? AdStatus::LOADED : AdStatus::FAILED_TO_LOAD;
  ad = std::move(loaded);
  loadedAt = TheLoop().Now();
}

bool AdPlacement::IsAdAvailable() const {
  // Only app-open ads grow too old here, after 4 * 3600 = 14400 seconds. Request then fetches a
  // new one, although the old is still held.
  return ad && (type != AdType::APP_OPEN || TheLoop().Now() < loadedAt + kAppOpenAdsKeep);
}

void AdPlacement::Show(NetworkAd::Tell tell) {
  if (!ad) return;
  Log::Info("[ADS] showing {} of {}", NameOf(type), adUnitId);
  // This copy keeps the ad alive, since Destroy lets go of the place's own. With the place empty
  // before the ad appears, the next one can be requested during the showing.
  auto shown = ad;
  isShowing = IsBanner(type);
  if (!isShowing) Destroy();
  shown->Show(std::move(tell));
}

void AdPlacement::Hide() {
  isShowing = false;
  if (ad) ad->Hide();
}

void AdPlacement::Destroy() {
  // Makes the answer to a request still on its way count for nothing; otherwise it would fill the
  // place again.
  ++requests;
  ad.reset();
  adStatus = AdStatus::NONE;
  isShowing = false;
}
