#pragma once

#include "ads/mediation/AdController.h"
#include "phone/AdPages.h"
#include "tests/driver/Driver.h"

// Shows the full-page ad between two screens, as after a match.
inline void ShowPage(Driver& game) {
  game.Until([] { return AdController::Instance()->IsAdAvailable(AdType::INTERSTITIAL); });
  game.In([] { AdController::Instance()->ShowInterstitial({}); });
}

// Taps what begins a video, which will be watched to its end.
inline void WatchVideo(Driver& game, const char* button) {
  game.In([] {
    Of<AdNetworks>().Behave("reward");
    AdController::Instance()->ResetAllAds();
  });
  game.Tap(button);
}
