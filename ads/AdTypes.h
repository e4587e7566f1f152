#pragma once

#include "base/Record.h"
#include "engine/core/Operation.h"

// The kinds of ad.
enum class AdType { BANNER, RECTANGLE, INTERSTITIAL, VIDEO, APP_OPEN, Banner_SPLASH };
ENUM_NAMES(AdType, BANNER, RECTANGLE, INTERSTITIAL, VIDEO, APP_OPEN, Banner_SPLASH)

// Those that lie beside the game; the others cover the screen, once.
constexpr bool IsBanner(AdType type) {
  return type == AdType::BANNER || type == AdType::RECTANGLE || type == AdType::Banner_SPLASH;
}

// What became of an ad.
enum class AdStatus {
  NONE,
  REQUESTED,
  LOADED,
  FAILED_TO_LOAD,
  OPENED,
  CLOSED,  // of a video: without its reward
  LEFT_APP,
  STARTED_PLAYING,
  REWARDED,
  LOADING_TIMEOUT,
  FAILED_TO_SHOW,
  CLICKED,
};
ENUM_NAMES(AdStatus, NONE, REQUESTED, LOADED, FAILED_TO_LOAD, OPENED, CLOSED, LEFT_APP, STARTED_PLAYING,
           REWARDED, LOADING_TIMEOUT, FAILED_TO_SHOW, CLICKED)

// Who hears of it: `{this, &SpinWheelScreen::OnCallbackShowRV}`. It ends with its screen.
using VideoStatusEvent = HandlerOf<AdStatus>;
using InterstitialStatusEvent = HandlerOf<AdStatus>;

// The sources of ads, each of one network. The configuration names them by number, in the order in which they
// are to be tried.
enum class AdHandlerPlacements { NONE = -1, AdmobHigh, AdmobCatch, UnityHigh, UnityCatch, IrnSrc };
ENUM_NAMES(AdHandlerPlacements, NONE, AdmobHigh, AdmobCatch, UnityHigh, UnityCatch, IrnSrc)
