/*
 * Shows the ways into an account and starts the chosen one. Guests go to LoginManager, or first to
 * a popup that offers Facebook, while the other buttons go to the SocialSignIn of their provider.
 * Open brings the screen up from whichever scene is running. As long as a login or sign-in is
 * under way, further taps do nothing.
 */
#include "account/LoginScreen.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "account/SignInReward.h"
#include "account/SocialSignIn.h"
#include "app/GameConfig.h"
#include "app/NoInternetPopup.h"
#include "app/PreferenceKeys.h"
#include "app/PrivacyPolicy.h"
#include "app/RefuseBackKey.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(LoginScreen);

// Covers both stages, the provider's own sign-in and the login on our server, so that a tap in
// either can't change the profile's LoginType underneath it. LoginWithFb_PopUp asks here too.
bool LoginScreen::IsOnTheWayIn() {
  auto login = LoginManager::Instance();
  return login->IsLoggingIn() ||
         std::ranges::any_of(login->signIns, [](auto& signIn) { return signIn->IsWorking(); });
}

void LoginScreen::Open() {
  auto flow = ScreenFlow::Instance();
  auto shown = flow->CurrScreen();
  // A login that fails while this screen is up calls Open again; it then stays as it is.
  if (shown && shown->IsActive() && shown->Object().GetBelow<LoginScreen>()) return;
  if (IsIn(EScene::Splash)) return flow->ShowScreen(ESplashScreens::LOGIN);
  // Nobody has a city without an account.
  bool isOnTheWayToCity = SceneTransition::Instance()->CurrentScene == EScene::Map;
  if (IsIn(EScene::Menu) && !isOnTheWayToCity) {
    if (auto queue = PopupOrderManager::Instance()) queue->HideAllPopupsFromTheList();
    return flow->ShowScreen(EMenuScreens::LOGIN);
  }
  // The menu shows it to whoever comes there without an account.
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
}

void LoginScreen::OnCreate() {
  BtnGuest->onClick += Handler(this, &LoginScreen::GuestLogin);
  BtnFB->onClick += Handler(this, &LoginScreen::FaceBookLogin);
  BtnGoogleLogins->onClick += Handler(this, &LoginScreen::GoogleLogin);
  BtnAppleSignIn->onClick += Handler(this, &LoginScreen::BtnAct_AppleSignIn);
  Note_Terms->onClick += {this, ShowPrivacyPolicy};

  // Whoever was here before is welcomed more briefly.
  auto& store = Of<Device>().Protected();
  if (store.Has(kSignedInBefore)) {
    MoscotObj->Hide();
    ButtonsObj->SetPosition({0, 260});
    TitleObj->SetPosition({0, 400});
    TitleObj->SetScale(1.4f);
  }
  SignInReward::Show(*FBreward, *FBRewardImg, "347");
}

void LoginScreen::GuestLogin() {
  if (IsOnTheWayIn()) return;
  auto& store = Of<Device>().Protected();
  PlayerProfile& profile = ThePlayer();
  store.Set(MyGamePrefs::BetaConsentPopUp, "true");
  store.Set(MyGamePrefs::WelcomePopUp, "true");
  // Has to be read before the next line sets the key, or nobody would ever count as new.
  bool isFirst = !store.Has(kSignedInBefore);
  store.Set(kSignedInBefore, "true");
  if (InternetReachability::Instance()->IsReachable()) {
    // LoginType is still untouched on this path: the popup's guest button sets it and logs in.
    if (TheConfig().login.show_login_confirmation == 1)
      return void(ScreenFlow::Instance()->ShowPopup(EPopup::LOGINWITHFB));
    // With both names empty, LoginClicked draws a new one, such as Guest04718, instead of going on
    // with the old GuestName. Offline the names are kept.
    if (isFirst) profile.Name = profile.GuestName = std::string();
  }
  profile.LoginType = ELoginType::GUEST;
  LoginManager::Instance()->LoginClicked();
}

void LoginScreen::SignIn(ELoginType provider) {
  if (IsOnTheWayIn()) return;
  if (!InternetReachability::Instance()->IsReachable())
    return NoInternetPopup::Show(EConEnums::OnClickSplashFbLogin);
  SocialSignIn::With(provider)->Login();
}

void LoginScreen::OnFrame() {
  if (!LoginManager::Instance()) return;
  // The loaders are set anew each frame from the sign-ins' state, so they also vanish when one
  // fails or is cancelled.
  fbLoader->SetShown(SocialSignIn::With(ELoginType::FACEBOOK)->IsWorking());
  googleLoader->SetShown(SocialSignIn::With(ELoginType::GOOGLE)->IsWorking());
  appleLoader->SetShown(SocialSignIn::With(ELoginType::APPLE)->IsWorking());
  // Nothing lies behind this screen.
  auto flow = ScreenFlow::Instance();
  bool isOnTop = flow && !flow->IsPopActive() && flow->IsOn(ESplashScreens::LOGIN, EMenuScreens::LOGIN);
  // The order of the two conditions matters: the back key is taken only when no popup is open, so
  // one lying above can still get it.
  if (isOnTop && Of<Input>().TakeBack()) RefuseBackKey();
}
