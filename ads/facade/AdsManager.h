#pragma once

#include "ads/AdTypes.h"
#include "engine/core/Singleton.h"

// Where a banner, or an ad between two screens, is asked for. Only the log tells them apart.
enum class Placements_BannerAd {
  None,
  EditProfile,
  FriendsChat,
  InGame,
  BusinessUpgrade,
  CityNews,
  RaidLog,
  QuitGame,
  QuitMainGame,
};
ENUM_NAMES(Placements_BannerAd, None, EditProfile, FriendsChat, InGame, BusinessUpgrade, CityNews, RaidLog,
           QuitGame, QuitMainGame)
enum class Placements_InterstitialRequest { None, InGame };

// The ads, as screens ask for them. Players who have bought the game free of ads see none, but may still
// watch videos for a reward.
//
//   void SpinWheelScreen::BtnAct_WatchAd() {
//     AdsManager::Instance()->Show_RewardedVideo({this, &SpinWheelScreen::OnCallbackShowRV});
//   }
//   void SpinWheelScreen::OnCallbackShowRV(AdStatus outcome) {
//     if (AdsManager::IsRewarded(outcome)) StartRotation();
//   }
class AdsManager : public WholeRun<AdsManager> {
 public:
  // A video that the player chose to watch. Until there is one, an overlay waits for it. The handler hears
  // one final outcome, once: REWARDED; CLOSED, before its end; FAILED_TO_SHOW; or LOADING_TIMEOUT, when none
  // came and the player gave up. Offline too a reward was earned: claim it when the connection is back.
  void Show_RewardedVideo(VideoStatusEvent callback);
  // Whether such an outcome earns the reward. Whoever got no video to see is told that there is none.
  static bool IsRewarded(AdStatus outcome);

  // The strip at the foot of the screen, for which every screen makes room, and the rectangle in the middle:
  // at once, or not at all when no network has one ready: then false. Hiding means both.
  bool ShowBanner(Placements_BannerAd placement);
  bool ShowBannerRect(Placements_BannerAd placement);
  void Hidebanner(Placements_BannerAd placement);
  void Request_Banner();
  // Whether a match has room for the strip on this screen.
  bool IsValidResolutionForBanner() const;

  // An ad over the whole screen, between two screens. Have it loaded in good time, and go on without waiting:
  // the handler hears CLOSED or FAILED_TO_SHOW of one that was shown. When none was it answers false.
  void Request_InterstitialAd(Placements_InterstitialRequest placement);
  bool Show_InterstitialAd(InterstitialStatusEvent callback);

  // Whether this player sees ads.
  bool Is_OnAds() const;

 private:
  void OnPause(bool paused) override;
  void OnFocus(bool focused) override;
  void RequestAgain() { Request_InterstitialAd(Placements_InterstitialRequest::None); }

  void Request_RewardedVideo(int priority);  // from that network, by its old wrapper

  double nextInterstitialAt = 0, focusedAt = 0;
  bool wasTooSoon = false;  // the player left the app before the next interstitial was due
};
