#include "tutorial/FTUE_2P.h"

#include "account/LoginScreen.h"
#include "account/SocialSignIn.h"
#include "app/FtueFSM.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/input/Input.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "tutorial/FtueController.h"

COMPONENT(FTUE_2P);

namespace {

using enum FTUE_PARAMETERS;

bool IsOnline() {
  return InternetReachability::Instance()->IsOnline();
}
void Greet() {
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::LION_VOICE_HELLO);
}

}  // namespace

void FTUE_2P::OnInstance() {
  ShowLudoRulesBtn->onClick += {this, [this] { AwareLudoBasics(false); }};
  DontShowLudobtn->onClick += {this, [this] { AwareLudoBasics(true); }};
  signInBtn->onClick += {this, LoginScreen::Open};
  table->onStep += Handler(this, &FTUE_2P::Report);
  table->onEnd += Handler(this, &FTUE_2P::OnMatchEnd);
  bricksPopup->onEnd += Handler(this, &FTUE_2P::OnBricksEnd);
  btnPractice->onClick += Handler(this, &FTUE_2P::GotoFtueLudo);
  btnLater->onClick += {this, [this] { stage->Hide(); }};
}

void FTUE_2P::OnFrame() {
  if (!InternetReachability::Instance()) return;  // looked at alone
  ComeAndGo();
  // There is no other way now, but for the offer at the end.
  if (stage->IsShown() && !ScreenFlow::Instance()->IsPopActive() && Of<Input>().TakeBack() &&
      offer->IsShown())
    stage->Hide();
}

void FTUE_2P::ComeAndGo() {
  bool isOpen = stage->IsShown(), isWelcome = isOpen && question->IsShown() && !answers->IsShown();
  if ((!isOpen || isWelcome) && IsDue())
    OfPlayer<TutorialProgress>().extraBricks ? ShowBricksPopup() : Begin();
  else if (!isOpen && IsExpected())
    Welcome();
  else if (isWelcome && (ThePlayer().IsKnown() || !IsOnline() || Of<Stage>().Time() > welcomesUntil))
    Close();
  if (stage->IsShown() && IsOutdated()) Close();
}

bool FTUE_2P::IsAtHome() const {
  auto flow = ScreenFlow::Instance();
  return flow && !flow->IsPopActive() && flow->IsOn(EMenuScreens::MAINMENU);
}

// Only once it is known that the player is new.
bool FTUE_2P::IsDue() const {
  return FtueFSM::IsCurrentState(eFTUEState::TwoPlayerFTUEState) && ThePlayer().IsKnown() && IsOnline() &&
         IsAtHome();
}

// At the very first start the lion welcomes the player before it is known who they are.
bool FTUE_2P::IsExpected() const {
  return OfPlayer<TutorialProgress>().isStoryTold && !ThePlayer().IsKnown() && IsOnline() && IsAtHome();
}

// The player has been led elsewhere, to the login perhaps, or is further on at another phone.
bool FTUE_2P::IsOutdated() const {
  bool isFirst = !isReplay && !offer->IsShown();
  return ScreenFlow::Instance()->CurrentActiveScreen() != under ||
         (isFirst && !FtueFSM::IsCurrentState(eFTUEState::TwoPlayerFTUEState));
}

// Over the screen and all that stands around it, but under popups.
void FTUE_2P::Open(SceneObject& page) {
  under = ScreenFlow::Instance()->CurrentActiveScreen();
  Object().SetLast();
  stage->Show();
  for (SceneObject* one : {question.get(), &table->Object(), &bricksPopup->Object(), offer.get()})
    one->SetShown(one == &page);
  SpringIn(page);
}

void FTUE_2P::Close() {
  isReplay = false;
  stage->Hide();
}

void FTUE_2P::Welcome() {
  constexpr double kPatience = 8;
  OfPlayer<TutorialProgress>().isStoryTold = false;
  welcomesUntil = Of<Stage>().Time() + kPatience;
  Open(*question);
  answers->Hide();
}

void FTUE_2P::Begin() {
  isTaught = false;
  answers->Show();
  signInBtn->Object().SetShown(!IsSignedIn());
  if (stage->IsShown())
    SpringIn(*answers);
  else
    Open(*question);
  Greet();
  constexpr const char* kHasBegun = "IsFtueGameLunched";
  auto& store = Of<Device>().Protected();
  if (!store.GetBool(kHasBegun)) Report(ftue_launch_game);
  store.Set(kHasBegun, true);
}

void FTUE_2P::PlayAgain() {
  isReplay = true;
  AwareLudoBasics(false);
}

void FTUE_2P::AwareLudoBasics(bool isAware) {
  Report(isAware ? ftue_rules_understood : ftue_rules_not_understood);
  if (isAware) return OnMatchEnd(0, false);
  Open(table->Object());
  table->Begin();
}

void FTUE_2P::OnMatchEnd(int extraBricks, bool isWhole) {
  if (isReplay) {
    Close();
    return Open(*offer);
  }
  isTaught = isWhole;
  OfPlayer<TutorialProgress>().extraBricks = extraBricks;
  Report(ftue_narrationafter_win);
  ShowBricksPopup();
}

void FTUE_2P::ShowBricksPopup() {
  bricksPopup->setRewardData(*OfPlayer<TutorialProgress>().extraBricks);
  Open(bricksPopup->Object());
  Greet();
}

void FTUE_2P::OnBricksEnd(bool areCollected) {
  Close();
  if (!areCollected) return;
  Report(ftue_free_bricks_reward_claim);
  if (isTaught) OfferAtHome();
}

// Once the bricks are in their counter. The player may have gone on meanwhile.
Routine FTUE_2P::OfferAtHome() {
  co_await Until([] { return !ItemCollectAnimationManager::Instance()->itemAnimating(); });
  if (IsAtHome()) Open(*offer);
}

void FTUE_2P::GotoFtueLudo() {
  stage->Hide();
  FtueController::Begin();
}

// The analytics count newcomers.
void FTUE_2P::Report(FTUE_PARAMETERS step) {
  if (!isReplay) FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, step);
}
