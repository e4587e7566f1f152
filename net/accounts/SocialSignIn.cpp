/*
 * Signs a player in through Facebook, Google or Apple and has the game server judge the account.
 * Login or LoginSilently gets an account from the service, OnAnswer writes it into the profile and
 * keeps former values in `before`, and Validate asks the server. OnValidated then logs in or opens
 * a popup to link or switch, while OnRefused puts the values from `before` back. Google and Apple
 * share one stored id and token, which shapes what Validate sends.
 */
#include "net/accounts/SocialSignIn.h"

#include "app/AppManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "engine/core/Scenes.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/LoginRecords.h"
#include "net/PlayerProfile.h"

COMPONENT(FacebookHandler);
COMPONENT(GoogleSignInManager);
COMPONENT(AppleSignInManager);

namespace {

PlayerProfile& Profile() {
  return *AppManager::Instance()->playerProfile;
}

ELoginType OtherOf(ELoginType type, ELoginType provider) {
  // From FACEBOOK_AND_APPLE, dropping Facebook leaves APPLE and dropping Apple leaves FACEBOOK.
  if (provider != ELoginType::FACEBOOK) return ELoginType::FACEBOOK;
  return type == ELoginType::FACEBOOK_AND_APPLE ? ELoginType::APPLE : ELoginType::GOOGLE;
}

}  // namespace

bool Includes(ELoginType type, ELoginType provider) {
  using enum ELoginType;
  if (type == FACEBOOK_AND_GOOGLE) return provider == FACEBOOK || provider == GOOGLE;
  if (type == FACEBOOK_AND_APPLE) return provider == FACEBOOK || provider == APPLE;
  return type == provider;
}

ELoginType LoginProviderOf(const PlayerProfile& profile) {
  ELoginType type = profile.LoginType;
  // With FACEBOOK_AND_GOOGLE an intended GOOGLE is used, but an intended APPLE is no part of the
  // account and gives FACEBOOK.
  if (type == ELoginType::FACEBOOK_AND_GOOGLE || type == ELoginType::FACEBOOK_AND_APPLE)
    return Includes(type, profile.intendedLoginType) ? profile.intendedLoginType : ELoginType::FACEBOOK;
  return type;
}

Ref<SocialSignIn> SocialSignIn::With(ELoginType provider) {
  for (auto& signIn : LoginManager::Instance()->signIns)
    if (signIn->provider == provider) return signIn;
  return nullptr;
}

StoredValue<std::string>& SocialSignIn::Id() const {
  return provider == ELoginType::FACEBOOK ? Profile().FacebookID : Profile().googleID;
}
StoredValue<std::string>& SocialSignIn::Token() const {
  return provider == ELoginType::FACEBOOK ? Profile().facebookToken : Profile().googleToken;
}

void SocialSignIn::Login() {
  if (Includes(Profile().LoginType, provider)) return LoginSilently();
  // A second tap while the page is open ends here; OnAnswer clears the flag whatever the answer.
  if (std::exchange(isWorking, true)) return;
  auto& signIn = Of<SignInService>();
  signIn.secret = CBestHttpNetworkManager::Instance()->Secrets().m_ClientSecret;
  // The component may be gone when the answer comes, and then the answer is dropped.
  signIn.SignIn(service, [self = Ref(this)](auto& account, bool failed) {
    if (self) self->OnAnswer(account, failed);
  });
}

void SocialSignIn::LoginSilently() {
  if (!InternetReachability::Instance()->IsAvailable()) return LoginManager::Instance()->StartOfflineMode();
  auto& signIn = Of<SignInService>();
  signIn.secret = CBestHttpNetworkManager::Instance()->Secrets().m_ClientSecret;
  auto account = signIn.SignInAgain(service, Id());
  // A silent attempt that brings no account counts as failed, so OnAnswer shows the toast.
  OnAnswer(account, !account);
}

void SocialSignIn::OnAnswer(const std::optional<SocialAccount>& account, bool failed) {
  isWorking = false;
  if (!account) {
    if (failed) Fail();
    return;
  }
  PlayerProfile& profile = Profile();
  // Must come before the assignments below, which overwrite just what OnRefused needs to restore.
  before = {profile.LoginType, Id(), Token(), isLoggedIn};
  Id() = account->id;
  Token() = account->token;
  isLoggedIn = true;
  profile.intendedLoginType = provider;
  profile.Name = account->name;
  profile.PlayerProfileURL = account->picture;
  profile.ProfileImageData = account->picture;
  // A type that already covers the provider stays: FACEBOOK_AND_GOOGLE is not cut down to GOOGLE
  // by a Google sign-in. A FACEBOOK player who adds Google has GOOGLE until the popup for linked
  // accounts joins the two.
  if (!Includes(before.type, provider)) profile.LoginType = provider;
  Validate();
}

void SocialSignIn::Validate() {
  // At the start of the game the login itself tells whether the account is good.
  if (Of<Scenes>().CurrentNumber() == int(EScene::Splash)) return LoginManager::Instance()->LoginClicked();
  if (!InternetReachability::Instance()->IsAvailable()) return Fail();
  PlayerProfile& profile = Profile();
  CSocialLoginData data;
  data.loginTypeAttempt = std::to_string(int(provider));
  data.facebookId = profile.FacebookID;
  data.fbToken = profile.facebookToken;
  // The shared id and token go out under Apple's names when this sign-in or the former type has
  // Apple. An APPLE player who adds Facebook thus sends the Facebook pair together with appleId
  // and appleToken.
  bool apple = provider == ELoginType::APPLE || Includes(before.type, ELoginType::APPLE);
  (apple ? data.appleId : data.googleId) = profile.googleID;
  (apple ? data.appleToken : data.googleToken) = profile.googleToken;
  isWorking = true;
  RestAPI::Call(NetworkConstant::loginvalidate, "POST", data, Handler(this, &SocialSignIn::OnValidated),
                Handler(this, &SocialSignIn::OnRefused));
}

void SocialSignIn::OnValidated(const CRestResponse& reply) {
  isWorking = false;
  switch (LoginAction(reply.As<LoginValidateResponceData>().actionType)) {
    case LoginAction::LogIn:
      return LoginManager::Instance()->LoginClicked();
    case LoginAction::AccountLinked:
      return void(ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_LINKED));
    case LoginAction::SwitchAccount:
      return void(ScreenFlow::Instance()->ShowPopup(EPopup::SWITCH_LOGIN));
  }
}

void SocialSignIn::OnRefused(const CRestErrorResponse&) {
  isWorking = false;
  // The player stays who they were.
  Profile().LoginType = before.type;
  // Id and Token pick their slot by provider, so these lines reach the same one that OnAnswer
  // overwrote.
  Id() = before.id;
  Token() = before.token;
  isLoggedIn = before.isLoggedIn;
  Fail();
}

void SocialSignIn::Fail() {
  ToastManager::Instance()->ShowToast("Authentication Failed");
}

void SocialSignIn::Logout() {
  isLoggedIn = false;
  Id() = "";
  Token() = "";
  PlayerProfile& profile = Profile();
  profile.LoginChanged = true;
  profile.ProfileImageData = std::to_string(profile.GuestImage);
  Unbuilt("ProfilePic.RemoveOfType");
}

void SocialSignIn::BindAccountLogout() {
  PlayerProfile& profile = Profile();
  ELoginType remaining = OtherOf(profile.LoginType, provider);
  Logout();
  // If the other provider is not logged in, LoginType stays as it is and no profile update is
  // sent.
  if (!With(remaining)->isLoggedIn) return;
  profile.LoginType = remaining;
  EventManager::Instance()->ExecuteEvent(EMenuUI::SETPROFILEPICAFTERLOGOUT, remaining);
  LoginManager::Instance()->UpdateProfileOnServer();
}
