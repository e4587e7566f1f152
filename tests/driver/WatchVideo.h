#pragma once

#include "ads/mediation/AdController.h"
#include "phone/AdPages.h"
#include "tests/driver/Driver.h"

// Taps what begins a video, which will be watched to its end.
inline void WatchVideo(Driver& game, const char* button) {
  game.In([] {
    Of<AdNetworks>().Behave("reward");
    AdController::Instance()->ResetAllAds();
  });
  game.Tap(button);
}
