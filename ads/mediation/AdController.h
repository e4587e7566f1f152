#pragma once

#include <map>
#include <vector>

#include "ads/mediation/AdPriorities.h"
#include "engine/StoredValue.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

// Stands between the game and the ad networks: keeps them all supplied, and shows whichever ad comes first in
// the configured order. Screens ask AdsManager.
class AdController : public WholeRun<AdController> {
 public:
  // Asks every network for the ads that it lacks: at the start, whenever the connection is back, and once the
  // player has said what ads may know.
  void RequestMissingAds();
  // Lets go of what they hold, also of a banner on the screen if told so, and asks for all of it anew.
  void ResetAllAds(bool alsoShown = true);
  // Asks for one kind. False when nothing was asked for.
  bool LoadAd(AdType type);
  bool IsAdAvailable(AdType type) const { return bool(Find(type)); }
  // Lets go of all that the networks hold of that kind.
  void DestroyAds(AdType type);

  // A banner that is there at once, or none: then false.
  bool ShowBanner(AdType type);
  void HideBanner(AdType type);
  void DestroyBanner(AdType type);
  // Without an ad it only sees to the next one: false, and the handler hears nothing.
  bool ShowInterstitial(InterstitialStatusEvent callback);
  // An ad lies over the whole game: what should be seen waits for its end.
  static bool CoversScreen();
  // Waits for a video if need be: see RewardedVideoWait.
  void ShowRewardedVideo(VideoStatusEvent callback);

  // Shows the strip of the splash for a while, if there is to be one.
  Routine ShowSplashBanner();

  // Whether the player has bought the game free of ads.
  static bool CheckForNoAdsPurchase();
  // How long the app was away the last time, in seconds.
  double PauseDuration() const { return pauseDuration; }

  // Whether the settings offer to change what ads may know of the player, and what their button does.
  bool canShowPrivacyOptionsBtn = false;
  Event<> onClickPrivacyOptions;

 private:
  friend class RewardedVideoWait;
  // The banner of one kind that is on the screen.
  struct Banner {
    FoundAd ad;
    Routine switching;
  };
  void OnInstance() override;
  void OnStart() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void SocketConnected(SOCKET_STATE state);
  FoundAd Find(AdType type) const;
  void Present(AdType type, FoundAd ad);
  Routine SwitchBannerRoutine(AdType type);

  std::vector<Ref<AdHandler>> adHandlers;  // the preferred network first
  std::map<AdType, Banner> banners;
  StoredValue<std::string> AppPausedTime{"AppPausedTime"};
  double pauseDuration = 0;
};
