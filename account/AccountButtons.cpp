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

void AccountButtons::OnCreate() {
  for (auto [button, provider] : {std::pair(BtnLoginFB, ELoginType::FACEBOOK),
                                  {BtnGoogleLogin, ELoginType::GOOGLE},
                                  {BtnAppleSignIn, ELoginType::APPLE}})
    button->onClick += HandlerOf<>(this, [this, provider = provider] { SignInOrOut(provider); });
  if (auto login = LoginManager::Instance())
    for (auto changed : {&login->onLoginSuccessfully, &login->onUnlinked})
      *changed += Handler(this, &AccountButtons::OnEnable);
}

void AccountButtons::OnEnable() {
  if (!LoginManager::Instance()) return;  // a designer looks at it alone
  auto show = [](ELoginType provider, Ref<Button>& button, Ref<SceneObject>& tick, const char* in,
                 const char* out) {
    bool isIn = SocialSignIn::With(provider)->isLoggedIn;
    button->Object().FindBelow("label")->Get<::Text>()->SetTerm(isIn ? out : in);
    tick->SetShown(isIn);
    return isIn;
  };
  show(ELoginType::FACEBOOK, BtnLoginFB, facebookOn, "180", "936");
  show(ELoginType::GOOGLE, BtnGoogleLogin, googleOn, "181", "937");
  // An account has one of these two; who signs in with Apple came by the login screen.
  bool isWithApple = show(ELoginType::APPLE, BtnAppleSignIn, appleOn, "181", "937");
  BtnGoogleLogin->Object().SetShown(!isWithApple);
  BtnAppleSignIn->Object().SetShown(isWithApple);
}

void AccountButtons::OnFrame() {
  if (!LoginManager::Instance()) return;
  for (auto [button, provider] : {std::pair(BtnLoginFB, ELoginType::FACEBOOK),
                                  {BtnGoogleLogin, ELoginType::GOOGLE},
                                  {BtnAppleSignIn, ELoginType::APPLE}})
    button->Get<WaitingButton>()->SetWaiting(SocialSignIn::With(provider)->IsWorking());
}

void AccountButtons::SignInOrOut(ELoginType provider) {
  auto internet = InternetReachability::Instance();
  if (!internet->IsReachable()) return NoInternetPopup::Show(NoInternetPopup::NoSignIn);
  if (TellIfOffline()) return;
  auto signIn = SocialSignIn::With(provider);
  if (!signIn->isLoggedIn) {
    OfPlayer<PlayerSession>().IsLoginSettings = true;
    return signIn->Login();
  }
  // Whoever has another way in keeps the account and only loses this one.
  if (ThePlayer().LoginType == provider) return void(AccountDeleteHandler::Instance()->LogoutClicked());
  signIn->BindAccountLogout();
}
