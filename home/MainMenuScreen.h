#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "menu/FeatureButton.h"
#include "net/LoginTypes.h"

// The home screen: the ways into a match and to the city. Around them stand the features, whose buttons look
// after themselves: see `HomeFeature`.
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

  // What the player was sent here for, if anything.
  void OpenPlanned();
  // They are on the way there, or there, and hear nothing else before they are back.
  bool IsSentOn() const;

  TEMPLATE_FIELDS(btnOnline2P, btnOnline4P, btnPrivate, btnComputer, btnPNP, btnBrassmoor, btnSpinWheel,
                  Btn_FreeRewards, btnDailyGoals, Btn_StarMilestone, prizes2P, prizes4P, PlayerShields,
                  shieldCount, shieldNotification, shieldNotificationText, buildBtnLoader)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override;
  void OnPause(bool paused) override;
  void OnSocket(SOCKET_STATE state);
  void AskForNews();

  void PlayOnline(int players, const char* tap);
  void ComeBackToMode();
  void AwaitLanguage();
  Routine WaitForGlobalConnect();
  Routine checkForScreensToOpen();

  void ShowBadges();
  void ShowPrizes(SceneObject& prizes, int players);

  bool isSentOn = false;
  Ref<Button> btnOnline2P, btnOnline4P, btnPrivate, btnComputer, btnPNP, btnBrassmoor, PlayerShields;
  Ref<HomeFeature> btnSpinWheel, Btn_FreeRewards, btnDailyGoals, Btn_StarMilestone;  // to be sent to
  Ref<SceneObject> prizes2P, prizes4P, shieldNotification, buildBtnLoader;
  Ref<::Text> shieldCount, shieldNotificationText;
};
