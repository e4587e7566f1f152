/*
 * Runs the popups around signing in: two offer it in place of playing as a guest, one hands out
 * the Facebook reward and one settles which of two accounts goes on. The tutorial's offer and the
 * reward wait in the popup queue, whose conditions read the last login's answer, the profile and
 * the device's store. Whatever the player chooses ends in SocialSignIn or LoginManager, which do
 * the signing in.
 */
#include "account/LoginOffers.h"

#include "account/AccountNotices.h"
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "account/PlayerSession.h"
#include "account/SignInReward.h"
#include "account/SocialSignIn.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FtueFSM.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/NoInternetPopup.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(LoginWithFb_PopUp);
COMPONENT(FTUELoginWithFb_PopUp);
COMPONENT(FbLoginRewardPopUp);
COMPONENT(SwitchLogin_PopUp);

namespace {

void Report(FTUE_PARAMETERS choice) {
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue, choice, "ftue_events");
}

// A reward has one kind: the first of which there is something.
std::pair<SignInReward, int> OnlyReward(const FbLoginReward& reward) {
  // The index is handed to SignInReward::Of as the kind, so this order (bricks before gems, unlike
  // in the record) has to match the kinds there.
  const int amounts[] = {reward.Coins, reward.Bricks, reward.Gems, reward.Energy};
  // With 0 coins, 0 bricks and 5 gems this stops at kind 2 with amount 5. The search ends at 3, so
  // energy is the answer when nothing else is there, even if it is 0 itself.
  int kind = 0;
  while (kind < 3 && amounts[kind] <= 0) ++kind;
  return {SignInReward::Of(kind), amounts[kind]};
}

constexpr const char* kSignInReward = "sign-in reward";

const InPopupOrder offers[] = {
    {{.kind = POPUPORDER::FBLoginReward,
      .popup = EPopup::FB_LOGIN_REWARD,
      .isDue =
          [](const PopupData&) {
            auto& reward = OfPlayer<PlayerSession>().loginStreak.data.fbLoginReward;
            bool isDue = reward && reward->IsFbReward;
            // The condition also acts: a reward that is due is put on hold under the name that the
            // entry's `held` and the animation in collectReward use as well, so the three must
            // stay the same.
            if (isDue)
              Of<Purse>().Hold(kSignInReward, {reward->Coins, reward->Gems, reward->Bricks, reward->Energy});
            return isDue;
          },
      .inTutorials = true,
      .room = PopupKind::Room::AsPresent,
      .held = kSignInReward}},
    {{.kind = POPUPORDER::FTUELoginWithFbPopUp,
      .popup = EPopup::FTUE_LOGIN_FB_POPUP,
      .isDue =
          [](const PopupData&) {
            // Only a guest is asked, and only with the tutorial finished or the first area built.
            // The popup clears the flag when it is created.
            return Of<Device>().Protected().GetBool(kSignInOffer) &&
                   ThePlayer().LoginType == ELoginType::GUEST &&
                   (FtueFSM::IsCurrentState(eFTUEState::allFTUECompleted) ||
                    FtueFSM::IsCurrentState(eFTUEState::BuiltFirstAreaComplete));
          },
      .room = PopupKind::Room::Alone}},
};

}  // namespace

void LoginWithFb_PopUp::OnCreate() {
  AccountPopup::OnCreate();
  // Both handlers name virtual methods, so the same two buttons run the overrides in the
  // tutorial's popup.
  Btn_Guest->onClick += Handler(this, &LoginWithFb_PopUp::BtnAct_Guest);
  Btn_Fb->onClick += Handler(this, &LoginWithFb_PopUp::BtnAct_Fb);
  SignInReward::Show(*FBreward, *FBRewardImg);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::LION_VOICE_HELLO);
}

void LoginWithFb_PopUp::BtnAct_Guest() {
  if (LoginScreen::IsOnTheWayIn()) return;
  // LoginClicked reads the type to decide whether to go on under a guest's name, so it has to be
  // set first.
  ThePlayer().LoginType = ELoginType::GUEST;
  LoginManager::Instance()->LoginClicked();
}

void LoginWithFb_PopUp::BtnAct_Fb() {
  if (LoginScreen::IsOnTheWayIn()) return;
  if (InternetReachability::Instance()->IsReachable())
    return SocialSignIn::With(ELoginType::FACEBOOK)->Login();
  NoInternetPopup::Show(EConEnums::OnClickSplashFbLogin);
}

void FTUELoginWithFb_PopUp::OnCreate() {
  LoginWithFb_PopUp::OnCreate();
  Btn_Google->onClick += Handler(this, &FTUELoginWithFb_PopUp::BtnAct_Google);
  // Cleared on showing, not on answering: the offer doesn't come back if the game is closed while
  // it is open.
  Of<Device>().Protected().Set(kSignInOffer, false);
}

// No login is needed here, as the queue shows this popup to guests only. The back key ends here
// too and is reported as the same choice.
void FTUELoginWithFb_PopUp::BtnAct_Guest() {
  Report(FTUE_PARAMETERS::ftue_login_guest);
  Close();
}
void FTUELoginWithFb_PopUp::BtnAct_Fb() {
  Offer(ELoginType::FACEBOOK);
}
void FTUELoginWithFb_PopUp::BtnAct_Google() {
  Offer(ELoginType::GOOGLE);
}

void FTUELoginWithFb_PopUp::Offer(ELoginType provider) {
  // Checked before reporting, so that a tap without a connection isn't counted as a choice.
  if (!InternetReachability::Instance()->IsOnline())
    return NoInternetPopup::Show(EConEnums::OnClickSplashFbLogin);
  Report(provider == ELoginType::FACEBOOK ? FTUE_PARAMETERS::ftue_login_facebook
                                          : FTUE_PARAMETERS::ftue_login_google);
  SocialSignIn::With(provider)->Login();
}

void FbLoginRewardPopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Ok->onClick += Handler(this, &FbLoginRewardPopUp::collectReward);
  auto& reward = OfPlayer<PlayerSession>().loginStreak.data.fbLoginReward;
  // Without a reward the popup stays as its template has it, and collectReward still closes it.
  if (!reward) return;
  auto [kind, amount] = OnlyReward(*reward);
  Text_RewardValue->Set(NumberText(amount));
  Img_Icon->SetArt(kind.art);
}

void FbLoginRewardPopUp::collectReward() {
  auto& reward = OfPlayer<PlayerSession>().loginStreak.data.fbLoginReward;
  // Clearing the mark while reading it lets a second tap start no second animation. It also makes
  // the queue's condition false, and keeps TakeStreak from carrying the reward over into the next
  // login.
  if (reward && std::exchange(reward->IsFbReward, false)) {
    // The server has booked it with the login.
    Money won{reward->Coins, reward->Gems, reward->Bricks, reward->Energy};
    ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(kSignInReward, won,
                                                                     MiddleOf(Img_Icon->Object()));
  }
  LoginManager::Instance()->InvokeUserProfile();
  Close();
}

void SwitchLogin_PopUp::OnEnable() {
  Of<AccountNotices>().isSwitchLogin = true;
}
void SwitchLogin_PopUp::OnDisable() {
  Of<AccountNotices>().isSwitchLogin = false;
}
void SwitchLogin_PopUp::OnPause(bool paused) {
  // Leaving the game counts as a refusal, so no offer is left open in the background.
  if (paused) BtnAct_Cancel();
}

void SwitchLogin_PopUp::BtnAct_Continue() {
  // The popup stays open here, so the player can choose again once there is a connection.
  if (TellIfOffline()) return;
  auto chosen = SocialSignIn::Offered();
  Close();
  if (!chosen) return;
  Of<Device>().Protected().Set(kChangesAccount, 1);
  chosen->AcceptOffer();
  chosen->LogoutOthers();
  // This comes before the login because it drops pending replies, empties the old session's token
  // and resets isLoggingIn, without which LoginClicked could turn back at once. By default the
  // server is told of no logout.
  LoginManager::Instance()->ForgetPlayer();
  LoginManager::Instance()->LoginClicked();
}

void SwitchLogin_PopUp::BtnAct_Cancel() {
  if (auto signIn = SocialSignIn::Offered()) signIn->DropOffer();
  Close();
  auto flow = ScreenFlow::Instance();
  // Whoever was on the settings before goes back there instead of staying where the popup closed.
  if (flow->PrevActiveScreen() == "SettingScreen") flow->ShowScreen(EMenuScreens::SETTING);
}
