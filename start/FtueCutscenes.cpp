/*
 * Leads through the story pages, showing one at a time, and then hands over to the login. A single
 * button drives it: it turns to the next page while there is one, and on the last page it ends the
 * story. The back key goes one page towards the first. All of them go by the page number kept in
 * shown.
 */
#include "start/FtueCutscenes.h"

#include "account/LoginScreen.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/OfPlayer.h"
#include "app/PrivacyPolicy.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/input/Input.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "start/SplashScreenController.h"

COMPONENT(FtueCutscenes);

void FtueCutscenes::OnCreate() {
  checkPoin1Btn->onClick += {this, [this] {
                               // With 3 pages the button leads to page 1 and then to page 2; there
                               // 2 + 1 is no longer below 3, and the story ends.
                               if (shown + 1 < int(pages.size()))
                                 ShowNextinCheckPoint1(shown + 1);
                               else
                                 AddListenerForCheckpoint();
                             }};
  privacyBtn->onClick += {this, ShowPrivacyPolicy};
  signInBtn->onClick += {this, LoginScreen::Open};
}

void FtueCutscenes::OnEnable() {
  ShowNextinCheckPoint1(0);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::LION_VOICE_HELLO);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, FTUE_PARAMETERS::ftue_consent_popup);
}

void FtueCutscenes::OnFrame() {
  // The button is hidden once the story has ended, so the back key can't bring a page up again
  // while the game loads.
  bool canTurnBack = shown > 0 && checkPoin1Btn->Object().IsShown() && !ScreenFlow::Instance()->IsPopActive();
  if (canTurnBack && Of<Input>().TakeBack()) ShowNextinCheckPoint1(shown - 1);
}

void FtueCutscenes::ShowNextinCheckPoint1(int page) {
  ShowWayOn(true);
  shown = page;
  signInBtn->Object().SetShown(page + 1 < int(pages.size()));
  for (auto& one : pages) one->SetShown(one == pages[page]);
  // The parts of its picture one after another.
  int place = 0;
  for (auto& part : pages[size_t(page)]->Child(0)->Children()) SpringIn(*part, 3 * place++);
}

// Behind the last page the game loads, and says so in their place.
void FtueCutscenes::ShowWayOn(bool on) {
  checkPoin1Btn->Object().SetShown(on);
  consent->SetShown(on);
}

void FtueCutscenes::AddListenerForCheckpoint() {
  ShowWayOn(false);
  // Stored before GoToLogin, so a later GotoFtueCutscene finds 1 and skips the story.
  Of<Device>().Protected().Set(kStoryCheckpoint, 1);
  OfPlayer<TutorialProgress>().isStoryTold = true;
  // Also without a connection: it leads into the game all the same, and the guest comes online later.
  SplashScreenController::Instance()->GoToLogin();
  SoundManager::Instance()->StopBackgroundMusic();
}
