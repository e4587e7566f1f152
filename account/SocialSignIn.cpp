#include "account/SocialSignIn.h"

#include "account/LoginManager.h"
#include "account/LoginRecords.h"
#include "account/LoginScreen.h"
#include "account/PlayerSession.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketHistorySessionManager.h"

COMPONENT(FacebookHandler);
COMPONENT(GoogleSignInManager);
COMPONENT(AppleSignInManager);

namespace {

ELoginType OtherOf(ELoginType type, ELoginType provider) {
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

bool IsSignedIn() {
  ELoginType type = ThePlayer().LoginType;
  return type != ELoginType::GUEST && type != ELoginType::NONE;
}

bool IsOnFacebook() {
  return Includes(ThePlayer().LoginType, ELoginType::FACEBOOK);
}

ELoginType LoginProviderOf(const PlayerProfile& profile) {
  ELoginType type = profile.LoginType;
  if (type == ELoginType::FACEBOOK_AND_GOOGLE || type == ELoginType::FACEBOOK_AND_APPLE)
    return Includes(type, profile.intendedLoginType) ? profile.intendedLoginType.Get() : ELoginType::FACEBOOK;
  return type;
}

Ref<SocialSignIn> SocialSignIn::With(ELoginType provider) {
  for (auto& signIn : LoginManager::Instance()->signIns)
    if (signIn->provider == provider) return signIn;
  return nullptr;
}

StoredValue<std::string>& SocialSignIn::Id() const {
  return provider == ELoginType::FACEBOOK ? ThePlayer().FacebookID : ThePlayer().googleID;
}
StoredValue<std::string>& SocialSignIn::Token() const {
  return provider == ELoginType::FACEBOOK ? ThePlayer().facebookToken : ThePlayer().googleToken;
}

Ref<SocialSignIn> SocialSignIn::Rival() const {
  if (provider == ELoginType::FACEBOOK) return nullptr;
  return With(provider == ELoginType::GOOGLE ? ELoginType::APPLE : ELoginType::GOOGLE);
}

bool SocialSignIn::IsWorking() const {
  return isAsking || (LoginManager::Instance()->IsLoggingIn() && LoginProviderOf(ThePlayer()) == provider);
}

SignInService& SocialSignIn::Service() {
  auto& signIn = Of<SignInService>();
  signIn.secret = CBestHttpNetworkManager::Instance()->Secrets().m_ClientSecret;
  return signIn;
}

void SocialSignIn::Login() {
  Of<Device>().Protected().Set(kSignedInBefore, "true");
  // The service may want to see its page again: after some months, or a change of the password there.
  bool isKnown = Includes(ThePlayer().LoginType, provider) && Service().SignInAgain(service, Id());
  if (isKnown) return LoginSilently();
  if (std::exchange(isAsking, true)) return;
  Service().SignIn(service, [self = Ref(this)](auto& account) {
    if (self) self->OnAnswer(account, false);
  });
}

void SocialSignIn::LoginSilently() {
  if (!InternetReachability::Instance()->IsReachable()) return LoginManager::Instance()->StartOfflineMode();
  OnAnswer(Service().SignInAgain(service, Id()), true);
}

void SocialSignIn::OnAnswer(const std::optional<SocialAccount>& account, bool isSilent) {
  isAsking = false;
  if (!account) return Fail();
  for (auto& other : LoginManager::Instance()->signIns) other->DropOffer();
  offer = Offer{*account, isSilent};
  Of<Device>().Protected().Set(MyGamePrefs::WelcomePopUp, "true");
  if (!isCounted) FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue, event, "ftue_events");
  isCounted = true;
  ValidateOrLogIn();
}

Ref<SocialSignIn> SocialSignIn::Offered() {
  for (auto& signIn : LoginManager::Instance()->signIns)
    if (signIn->offer) return signIn;
  return nullptr;
}

void SocialSignIn::AcceptOffer() {
  auto [account, isSilent] = *std::exchange(offer, std::nullopt);
  PlayerProfile& profile = ThePlayer();
  // Without a session, an account other than the one before takes the place of all others.
  bool isOutside = CBestHttpNetworkManager::Instance()->m_AuthToken.empty();
  bool isBack = Includes(profile.LoginType, provider) && Id().Get() == account.id;
  if (isOutside && !isBack) LogoutOthers();
  if (auto rival = Rival()) rival->isLoggedIn = false;
  Id() = account.id;
  Token() = account.token;
  isLoggedIn = true;
  isChosen = !isSilent;
  profile.intendedLoginType = provider;
  if (!Includes(profile.LoginType, provider)) profile.LoginType = provider;
  if (isSilent) return;  // whoever comes back may have taken another name and picture here
  userName = account.name;
  picture = account.picture;
  if (provider == ELoginType::APPLE) OfPlayer<PlayerSession>().appleNameFromSDK = account.name;
  TakeNameAndPicture();
}

void SocialSignIn::LogoutOthers() {
  for (auto& other : LoginManager::Instance()->signIns)
    if (other != this && other->isLoggedIn) other->Logout();
  ThePlayer().LoginType = provider;
}

void SocialSignIn::CombineWithFacebook() {
  if (!With(ELoginType::FACEBOOK)->isLoggedIn) return;
  if (With(ELoginType::GOOGLE)->isLoggedIn) ThePlayer().LoginType = ELoginType::FACEBOOK_AND_GOOGLE;
  if (With(ELoginType::APPLE)->isLoggedIn) ThePlayer().LoginType = ELoginType::FACEBOOK_AND_APPLE;
}

void SocialSignIn::DropOffer() {
  offer.reset();
  isAsking = false;
}

// The player goes by the name and the picture of Facebook or else of the provider that there is.
void SocialSignIn::TakeNameAndPicture() {
  PlayerProfile& profile = ThePlayer();
  for (ELoginType provider : {ELoginType::FACEBOOK, ELoginType::GOOGLE, ELoginType::APPLE}) {
    auto signIn = With(provider);
    if (!signIn->isLoggedIn) continue;
    if (std::string name = signIn->userName; !name.empty()) profile.Name = name;
    if (std::string art = signIn->picture; !art.empty()) profile.SetProfileImageData(art);
    profile.PlayerProfileURL = signIn->picture.Get();
    return;
  }
  profile.SetProfileImageData(std::to_string(profile.GuestImage));
}

void SocialSignIn::ValidateOrLogIn() {
  // At the start of the game the login itself tells whether the account is good. For Apple it always does.
  bool isAtHome = IsIn(EScene::Menu) || IsIn(EScene::Map);
  if (isAtHome && provider != ELoginType::APPLE) return Validate();
  if (!isAtHome && !IsIn(EScene::Splash)) return DropOffer();
  AcceptOffer();
  LoginManager::Instance()->LoginClicked();
}

void SocialSignIn::Validate() {
  if (!InternetReachability::Instance()->IsReachable()) return OnRefused({});
  auto history = SocketHistorySessionManager::Instance();
  history->StartSocketHistorySession(SocketHistoryType::Login);
  history->StartSocketHistorySession(SocketHistoryType::LoginWithoutMinimize);
  PlayerProfile& profile = ThePlayer();
  CSocialLoginData data;
  data.loginTypeAttempt = std::to_string(int(provider));
  bool isFacebook = provider == ELoginType::FACEBOOK;
  auto& account = offer->account;
  data.facebookId = isFacebook ? account.id : profile.FacebookID.Get();
  data.fbToken = isFacebook ? account.token : profile.facebookToken.Get();
  if (!isFacebook || !With(ELoginType::APPLE)->isLoggedIn) {
    data.googleId = isFacebook ? profile.googleID.Get() : account.id;
    data.googleToken = isFacebook ? profile.googleToken.Get() : account.token;
  }
  isAsking = true;
  RestAPI::Call(NetworkConstant::loginvalidate, "POST", data, Handler(this, &SocialSignIn::OnValidated),
                Handler(this, &SocialSignIn::OnRefused));
}

void SocialSignIn::OnValidated(const CRestResponse& reply) {
  isAsking = false;
  if (!offer) return;
  auto answer = Json::Parse(reply.Data).value_or(Json())["data"];
  if (!answer.IsObject()) return OnRefused({});
  auto action = LoginAction(FromJson<LoginValidateResponceData>(answer).actionType);
  if (action == LoginAction::LogIn) {
    AcceptOffer();
    CombineWithFacebook();
    return LoginManager::Instance()->LoginClicked();
  }
  // The answer came late, and over a board nobody changes accounts.
  if (IsIn(EScene::Ludo)) return DropOffer();
  auto flow = ScreenFlow::Instance();
  if (flow->IsCurrentActivePop(EPopup::STOREOFFERPOPUP)) flow->closeLastPopup();
  if (action == LoginAction::AccountLinked) flow->ShowPopup(EPopup::ACCOUNT_LINKED);
  if (action == LoginAction::SwitchAccount) flow->ShowPopup(EPopup::SWITCH_LOGIN);
}

void SocialSignIn::OnRefused(const CRestErrorResponse&) {
  DropOffer();
  Fail();
}

void SocialSignIn::Fail() {
  ToastManager::Instance()->ShowToast("Authentication Failed");
  if (CBestHttpNetworkManager::Instance()->m_AuthToken.empty()) LoginScreen::Open();
}

void SocialSignIn::GoOnWithout() {
  ELoginType type = ThePlayer().LoginType;
  Logout();
  ThePlayer().LoginType = type == provider ? ELoginType::GUEST : OtherOf(type, provider);
}

void SocialSignIn::Logout() {
  PlayerProfile& profile = ThePlayer();
  // The account's picture goes with it, also when the one that stays has none.
  if (profile.ProfileImageData() == Picture())
    profile.SetProfileImageData(std::to_string(profile.GuestImage));
  isLoggedIn = false;
  Id() = Token() = userName = picture = std::string();
  TakeNameAndPicture();
}

void SocialSignIn::LogoutAll() {
  for (auto& signIn : LoginManager::Instance()->signIns) {
    signIn->DropOffer();
    if (signIn->isLoggedIn || Includes(ThePlayer().LoginType, signIn->provider)) signIn->Logout();
  }
  for (auto key : {MyGamePrefs::ShowLoginAfterThis, MyGamePrefs::WelcomePopUp})
    Of<Device>().Protected().Set(key, "true");
}

void SocialSignIn::BindAccountLogout() {
  PlayerProfile& profile = ThePlayer();
  ELoginType remaining = OtherOf(profile.LoginType, provider);
  Logout();
  profile.GuestName = "";
  if (!With(remaining)->isLoggedIn) return;
  profile.LoginType = remaining;
  LoginManager::Instance()->UpdateProfileOnServer();
  LoginManager::Instance()->onUnlinked();
}
