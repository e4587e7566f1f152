/*
 * Keeps three sign-in buttons in step with their providers and sends a tap to the fitting action.
 * One table ties a provider to its button, icon and texts: creation wires the buttons from it,
 * enabling repaints them, and each frame passes on whether the provider is busy. A tap signs in,
 * unlinks or logs out, depending on the provider's state and on the account's own login type. The
 * login manager's events lead back to the repaint, so open buttons follow a login or an unlinking.
 */
#include "account/AccountButtons.h"

#include "account/AccountDeleteHandler.h"
#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "account/SocialSignIn.h"
#include "app/NoInternetPopup.h"
#include "app/OfPlayer.h"
#include "app/TellIfOffline.h"
#include "app/WaitingButton.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(AccountButtons);

struct AccountButtons::Way {
  ELoginType provider;
  // Names a field, not a button, because the table is static and shared; `this->*` finds the
  // button of the instance at hand.
  Ref<Button> AccountButtons::*button;
  const char *sign, *in, *out;
};

const AccountButtons::Way AccountButtons::ways[] = {
    {ELoginType::FACEBOOK, &AccountButtons::BtnLoginFB, "icons/sign-facebook", "180", "936"},
    {ELoginType::GOOGLE, &AccountButtons::BtnGoogleLogin, "icons/sign-google", "181", "937"},
    {ELoginType::APPLE, &AccountButtons::BtnAppleSignIn, "icons/sign-apple", "181", "937"}};

void AccountButtons::OnCreate() {
  for (auto& way : ways) {
    Button& button = *(this->*way.button);
    button.Object().FindBelow("sign")->Get<Image>()->SetArt(way.sign);
    button.Object().FindBelow("label")->Get<::Text>()->SetTerm(way.in);
    // The provider is copied into the handler, which outlives the loop and its `way`.
    button.onClick += HandlerOf<>(this, [this, provider = way.provider] { SignInOrOut(provider); });
  }
  if (auto login = LoginManager::Instance())
    for (auto changed : {&login->onLoginSuccessfully, &login->onUnlinked})
      *changed += Handler(this, &AccountButtons::OnEnable);
}

void AccountButtons::OnEnable() {
  if (!LoginManager::Instance()) return;  // a designer looks at it alone
  for (auto& way : ways) {
    SceneObject& button = (this->*way.button)->Object();
    bool isIn = SocialSignIn::With(way.provider)->isLoggedIn;
    // With Google signed in its label takes term 937 and the tick shows; signed out it is 181
    // without a tick.
    button.FindBelow("label")->Get<::Text>()->SetTerm(isIn ? way.out : way.in);
    button.FindBelow("tick")->SetShown(isIn);
  }
  // An account has one of these two; who signs in with Apple came by the login screen.
  bool isWithApple = SocialSignIn::With(ELoginType::APPLE)->isLoggedIn;
  BtnGoogleLogin->Object().SetShown(!isWithApple);
  BtnAppleSignIn->Object().SetShown(isWithApple);
}

void AccountButtons::OnFrame() {
  if (!LoginManager::Instance()) return;
  for (auto& way : ways)
    (this->*way.button)->Get<WaitingButton>()->SetWaiting(SocialSignIn::With(way.provider)->IsWorking());
}

void AccountButtons::SignInOrOut(ELoginType provider) {
  auto internet = InternetReachability::Instance();
  if (!internet->IsReachable()) return NoInternetPopup::Show(NoInternetPopup::NoSignIn);
  if (TellIfOffline()) return;
  auto signIn = SocialSignIn::With(provider);
  if (!signIn->isLoggedIn) {
    // Set before Login(), so whatever the login runs already finds it.
    OfPlayer<PlayerSession>().IsLoginSettings = true;
    return signIn->Login();
  }
  // Whoever has another way in keeps the account and only loses this one.
  if (ThePlayer().LoginType == provider) return void(AccountDeleteHandler::Instance()->LogoutClicked());
  // Example: with LoginType GOOGLE and Facebook linked too, a tap on Facebook ends here, while a
  // tap on Google logs out above.
  signIn->BindAccountLogout();
}
