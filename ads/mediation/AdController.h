#pragma once

#include "ads/AdTypes.h"
#include "app/Singleton.h"

// Stands between the game and the ad networks, and knows which of them has an ad. Screens ask AdsManager;
// what they need of this one is here.
class AdController : public WholeRun<AdController> {
 public:
  // An overlay waits for a video: the back key doesn't count.
  bool LoaderActive() const;
  // The player goes away from the offer to try again.
  void OnAdRetryClose();
  // The handler wants to hear nothing more.
  void UnRegisterCallBack(const VideoStatusEvent& callback);

  // Whether the settings offer to change what ads may know of the player, and what their button does.
  bool canShowPrivacyOptionsBtn = false;
  Event<> onClickPrivacyOptions;
};
