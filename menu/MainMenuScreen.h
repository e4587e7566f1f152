#pragma once

#include "app/Singleton.h"
#include "engine/ui/Button.h"
#include "match/GameTypes.h"
#include "menu/FeatureButton.h"
#include "net/LoginTypes.h"

// The home screen: the ways into a match and to the city, and around them the features, each with a badge
// that says what there is to take. The badges follow what the rooms know of the player by themselves.
class MainMenuScreen : public Singleton<MainMenuScreen> {
 public:
  void OnClickOnline2P() { PlayOnline(2, "p2"); }
  void OnClickOnline4P() { PlayOnline(4, "p4"); }
  void OnClickPrivate();
  void OnClickPNPMode();
  void OnClickComputer();
  // The city, as from its own button.
  void OpenMetaCityFromPromotionPopup();
  // Tells an account that comes from the older city what is new.
  void IntroduceNewChanges();

  void OnClickSpinWheel();
  void OnClick_FreeRewards();
  void OnClick_StarMilestone();
  void OnClickDailygoal();
  void OnClick_IAPEvent();
  void OnClick_ReferAndEarn();
  void OnClick_FeedbackForm();
  void OnClickLeaderboard();
  // What the player was sent here for, if anything.
  void OpenPlanned();

  TEMPLATE_FIELDS(btnOnline2P, btnOnline4P, btnPrivate, btnComputer, btnPNP, btnBrassmoor, btnSpinWheel,
                  Btn_FreeRewards, btnDailyGoals, Btn_ReferAndEarn, Btn_Leaderboard, Btn_StarMilestone,
                  Btn_IAPEvent, Btn_FeedbackForm, prizes2P, prizes4P, PlayerShields, shieldCount,
                  buildBtnLoader)

 private:
  // Milliseconds until something, counted on from when the server told them.
  class Countdown {
   public:
    int64_t Left(int64_t told);

   private:
    int64_t last = -1;
    double since = 0;
  };

  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override;
  void OnPause(bool paused) override;
  void OnSocket(SOCKET_STATE state);
  void AskForNews();

  void PlayOnline(int players, const char* tap);
  void ComeBackToMode();
  Routine WaitForGlobalConnect();
  Routine checkForScreensToOpen();

  void ShowBadges();
  void ShowSpinWheel();
  void ShowFreeRewards();
  void ShowStarMilestone();
  void ShowTreasure();
  void ShowPrizes(SceneObject& prizes, int players);

  Ref<Button> btnOnline2P, btnOnline4P, btnPrivate, btnComputer, btnPNP, btnBrassmoor, PlayerShields;
  Ref<FeatureButton> btnSpinWheel, Btn_FreeRewards, btnDailyGoals, Btn_ReferAndEarn, Btn_Leaderboard,
      Btn_StarMilestone, Btn_IAPEvent, Btn_FeedbackForm;
  Ref<SceneObject> prizes2P, prizes4P, buildBtnLoader;
  Ref<::Text> shieldCount;
  Countdown treasure;
};
