#pragma once

#include "ads/AdTypes.h"
#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// A video that a player has asked for. If no network has one, this covers the screen and tells how far the
// wait has come; when that was in vain, the player can try again or go back. Whoever asked hears one outcome.
class RewardedVideoWait : public WholeRun<RewardedVideoWait> {
 public:
  // Takes the place of one that still waits.
  void Ask(VideoStatusEvent callback);

  // The back key is this one's while it covers the screen.
  void TakeBackKey();
  TEMPLATE_FIELDS(loader, loaderAnim, rewardAdRetryButton, rewardAdCloseButton, rewardAdLoaderText,
                  rewardAdFailedText)

 private:
  void OnInstance() override;
  void OnRetry();
  void OnAdRetryClose();
  // It still waits, so the back key doesn't count.
  bool LoaderActive() const { return loader->IsActive() && !rewardAdRetryButton->Object().IsShown(); }
  Routine AdLoadingRoutine();
  bool ShowLoadVideoAd();
  void RewardedAdUpdateLoader(int percent);
  void OnOutcome(AdStatus status);
  Routine TellIfOffline();
  void Finish(AdStatus status);

  VideoStatusEvent callback;
  bool isOnScreen = false;  // the video itself
  Routine adLoadingRoutine;
  Ref<SceneObject> loader, loaderAnim;
  Ref<Button> rewardAdRetryButton, rewardAdCloseButton;
  Ref<::Text> rewardAdLoaderText, rewardAdFailedText;
};
