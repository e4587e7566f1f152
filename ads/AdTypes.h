#pragma once

#include "base/Record.h"
#include "engine/core/Operation.h"

// The kinds of ad.
enum class AdType { BANNER, RECTANGLE, INTERSTITIAL, VIDEO, APP_OPEN, Banner_SPLASH };
ENUM_NAMES(AdType, BANNER, RECTANGLE, INTERSTITIAL, VIDEO, APP_OPEN, Banner_SPLASH)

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
