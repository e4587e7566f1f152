// Logging in and out.

#include "account/LoginManager.h"

#include <algorithm>

#include "account/AccountDeleteHandler.h"
#include "account/AccountNotices.h"
#include "account/LoginScreen.h"
#include "account/PlayerSession.h"
#include "account/SocialSignIn.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/FailedRequest.h"
#include "app/GameUIHandler.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/TutorialProgress.h"
#include "base/Log.h"
#include "base/Random.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/DeepLinkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/ProfileChanges.h"
#include "net/SocketController.h"
#include "net/SocketHistorySessionManager.h"
#include "net/TimeSynchronizer.h"

COMPONENT(LoginManager);

namespace {

constexpr int kGuestDigits = 5, kOfflineTutorial = 100;
constexpr double kLooksAgain = 2;

// What the player has still to hear of changes: in the city, in the bank and of building.
constexpr std::pair<const char*, bool TutorialProgress::*> kNews[] = {
    {MyGamePrefs::NewFTUEMig, &TutorialProgress::isNewFtueMig},
    {MyGamePrefs::NewBankFtueMig, &TutorialProgress::isNewBankFtueMig},
    {MyGamePrefs::NewBuildFtueMig, &TutorialProgress::isNewBuildFtueMig},
};

// Their news as well: whoever plays here next may never have known what has changed.
void ForgetAllOfPlayer() {
  ThePlayer().setDefaultValues();
  Of<PlayerStates>().ForgetPlayer();
  for (auto& [key, _] : kNews) Of<Device>().Protected().Delete(key);
  for (auto key : {kUnreadRefund, kUnreadWarning}) Of<Device>().Protected().Delete(key);
}

std::vector<std::function<bool()>>& Pastimes() {
  static std::vector<std::function<bool()>> pastimes;
  return pastimes;
}

}  // namespace

GoesOnOffline::GoesOnOffline(std::function<bool()> isOn) {
  Pastimes().push_back(std::move(isOn));
}
bool GoesOnOffline::IsOn() {
  return std::ranges::any_of(Pastimes(), [](auto& isOn) { return isOn(); });
}

void LoginManager::OnInstance() {
  signIns = Object().AllBelow<SocialSignIn>();
}

void LoginManager::OnStart() {
  CSocketRegisterEventListener::Instance()->Register(
      PushReceiver::LoginManager, ESocketCallType::UserMultipleLogin,
      SocketCallback(this, &LoginManager::MultiLoginCheckResponse));
  // Answers may have got lost with the last connection, and what they told of the player's balances.
  auto connected = [this](SOCKET_STATE state) {
    if (state == SOCKET_STATE::Connected) GetUserProfileAfter(kLooksAgain);
  };
  CSocketHandler::Instance()->SocketConnectionActions += {this, connected};
  Of<ProfileChanges>().onBooked += Handler(this, &LoginManager::InvokeUserProfile);
  Of<ProfileChanges>().onDoubt += Handler(this, &LoginManager::GetUserProfileAfter);
  DeepLinkManager::Instance()->deepLinkParsed += Handler(this, &LoginManager::OnDeepLinkParsed);
}

void LoginManager::OnDeepLinkParsed(std::map<std::string, std::string> query) {
  if (auto code = query.find("code"); code != query.end()) referalId = code->second;
}

std::string LoginManager::GetRandomUserId() {
  std::string name = "Guest";
  for (int i = 0; i < kGuestDigits; ++i) name += char('0' + Of<Random>().Below(10));
  ThePlayer().GuestName = name;
  return name;
}

void LoginManager::LoginClicked() {
  // Players who signed in instead of hearing the story aren't told it again either.
  Of<Device>().Protected().Set(kStoryCheckpoint, 1);
  PlayerProfile& profile = ThePlayer();
  if (profile.LoginType == ELoginType::GUEST) {
    // Players who were asked to sign in again, and didn't, are guests without another account now.
    for (auto& signIn : signIns)
      if (signIn->isLoggedIn) signIn->Logout();
    bool isKnown = !profile.Name.Get().empty() && !profile.GuestName.Get().empty();
    profile.Name = isKnown ? profile.GuestName.Get() : GetRandomUserId();
  }
  if (!InternetReachability::Instance()->IsReachable()) return StartOfflineMode();
  if (std::exchange(isLoggingIn, true)) return;
  auto history = SocketHistorySessionManager::Instance();
  history->StartSocketHistorySession(SocketHistoryType::Login);
  history->StartSocketHistorySession(SocketHistoryType::LoginWithoutMinimize);
  RestAPI::Call(NetworkConstant::loginGuest, "POST", GetPlayerLoginData(),
                Handler(this, &LoginManager::OnRequestSuccess),
                Handler(this, &LoginManager::OnRequestFailed));
}

void LoginManager::OnRequestFailed(const CRestErrorResponse& reply) {
  isLoggingIn = false;
  Log::Warning("On Request Fail :: {}", reply.Status);
  if (IsLost(reply)) return StartOfflineMode();  // the player goes on without it
  // Nobody is taken into another account unasked.
  if (auto signIn = SocialSignIn::With(LoginProviderOf(ThePlayer())); signIn && IsOutdated(reply)) {
    signIn->GoOnWithout();
    return LoginClicked();
  }
  ToastManager::Instance()->ShowToast("Authentication Failed");
  // Asked again, it would say no again: whoever has no session chooses how to go on.
  bool wasOffline = std::exchange(OfPlayer<PlayerSession>().isOfflineLogin, false);
  bool hasSession = !wasOffline && !CBestHttpNetworkManager::Instance()->m_AuthToken.empty();
  if (IsIn(EScene::Splash) || (IsIn(EScene::Menu) && !hasSession)) LoginScreen::Open();
  // If only the answer was damaged, the server has signed the player in, and given what it brings.
  if (hasSession) GetUserProfileAfter(0);
}

void LoginManager::TakeStreak(LoginStreak login) {
  auto& store = Of<Device>().Protected();
  auto& kept = OfPlayer<PlayerSession>().loginStreak;
  auto unseen = kept.data.fbLoginReward;
  auto& streak = (kept = std::move(login)).data;
  auto& progress = OfPlayer<TutorialProgress>();
  progress.ftueLevel = streak.ftueLevel;
  for (auto& [key, isNew] : kNews) {
    if (streak.isNewFtueMig) store.Set(key, "true");
    progress.*isNew = store.GetText(key) == "true";
  }
  // The server tells it once, and the player may close the game before they have read it.
  if (streak.showRefundPopup) store.Set(kUnreadRefund, true);
  streak.showRefundPopup = store.GetBool(kUnreadRefund);
  if (auto& reward = streak.fbLoginReward)
    reward->IsFbReward = IsOnFacebook() && reward->Coins + reward->Gems + reward->Bricks + reward->Energy > 0;
  else if (unseen && unseen->IsFbReward)  // the next login came before its popup was closed
    reward = unseen;
  AccountDeleteHandler::Instance()->Chek_AccountStatus(ACCOUNT_STATE(streak.accDelState), false);
}

void LoginManager::OnRequestSuccess(const CRestResponse& reply) {
  isLoggingIn = false;
  if (reply.AuthToken.empty())
    return OnRequestFailed({reply.Status, {}, true, "the server opened no session"});
  LoginStreak login;
  if (ReadJson(reply.Data, login)) {
    referalId = "";
    TakeStreak(login);
  }
  CBestHttpNetworkManager::Instance()->m_AuthToken = reply.AuthToken;
  ThePlayer().AuthToken = reply.AuthToken;
  // A game that is killed now comes back as this player, not as the one before.
  Of<Device>().SavePreferences();
  // Who comes back online may have gone on from home meanwhile, and stays where they are.
  bool hasGoneOn = OfPlayer<PlayerSession>().isOfflineLogin && IsIn(EScene::Menu) &&
                   !ScreenFlow::Instance()->IsOn(EMenuScreens::MAINMENU, EMenuScreens::LOGIN);
  StartSession();
  if (!hasGoneOn && !IsIn(EScene::Ludo))
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
  onLoginSuccessfully();
}

void LoginManager::StartSession() {
  asksForCountry = true;
  TimeSynchronizer::Instance()->RecordTimeStamp();
  CBestHttpNetworkManager::Instance()->ConnectToSocket();
  GetUserProfile();
  onPlayer();
  OfPlayer<PlayerSession>().isOfflineLogin = false;
}

void LoginManager::ChangePlayer() {
  auto login = OfPlayer<PlayerSession>().loginStreak;  // already the new one's
  ForgetAllOfPlayer();
  TakeStreak(login);
  onPlayer();
}

void LoginManager::StartOfflineMode() {
  auto& session = OfPlayer<PlayerSession>();
  // One more login in vain takes nobody out of what they are doing.
  if (session.isOfflineLogin && IsIn(EScene::Menu)) return;
  OfPlayer<TutorialProgress>().ftueLevel = kOfflineTutorial;
  ThePlayer().LoadConfig();
  session.isOfflineLogin = true;
  if (!comingBack.IsRunning()) comingBack = ComeBackOnline();
  if (GoesOnOffline::IsOn()) return;
  if (Of<Device>().Protected().GetBool(kLanguageSelected))
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
  else
    ScreenFlow::Instance()->ShowPopup(EPopup::CHANGE_LANGUAGE_POPUP);
}

Routine LoginManager::ComeBackOnline() {
  while (OfPlayer<PlayerSession>().isOfflineLogin) {
    co_await Seconds(kLooksAgain);
    // The login begins the menu anew: nobody is taken out of what they write or choose there.
    auto flow = ScreenFlow::Instance();
    bool isAtHome = flow && flow->IsOn(EMenuScreens::MAINMENU);
    bool canLogIn = OfPlayer<PlayerSession>().isOfflineLogin && isAtHome &&
                    InternetReachability::Instance()->IsReachable();
    if (!canLogIn || ThePlayer().LoginType == ELoginType::NONE) continue;
    LoginClicked();
    co_await Seconds(RestAPI::kRecovery);
  }
}

bool LoginManager::LogoutClicked() {
  if (!InternetReachability::Instance()->IsReachable()) {
    ToastManager::Instance()->ShowConnectionToast();
    return false;
  }
  ForgetAccount(true);
  return true;
}

void LoginManager::OnLoggedOut(const CRestResponse&) {
  ToastManager::Instance()->ShowToast("Logout Successfully");
}

void LoginManager::ForgetAccount(bool tellsServer) {
  auto& store = Of<Device>().Protected();
  PlayerProfile& profile = ThePlayer();
  bool wasGuest = profile.LoginType == ELoginType::GUEST;
  SocialSignIn::LogoutAll();
  store.Set(NameOf(EKey::PLAYER_ORIGIN_COUNTRY), "null");
  profile.LoginType = ELoginType::NONE;
  if (!wasGuest) profile.Name = profile.GuestName.Get();
  ForgetPlayer(tellsServer);
}

void LoginManager::ForgetPlayer(bool tellsServer) {
  // Nobody waits for an answer any more.
  RestAPI::DropReplies();
  SocketController::DropReplies();
  GameUIHandler::Instance()->HideSimpleLoading("a logout");
  if (tellsServer)  // whose answer is the only one that still comes
    RestAPI::Call(NetworkConstant::logoutuser, "POST", Handler(this, &LoginManager::OnLoggedOut), {});
  isLoggingIn = false;
  ForgetAllOfPlayer();
  ThePlayer().DeleteConfig();
  ThePlayer().AuthToken = std::string();
  auto network = CBestHttpNetworkManager::Instance();
  network->m_AuthToken.clear();
  network->DisconnectFromSocket();
}

void LoginManager::MultiLoginCheckResponse(const std::string&) {
  AskWhereToPlay();
}

void LoginManager::AskWhereToPlay() {
  // The question would go with the scene that the player is leaving.
  if (!SceneTransition::Instance()->IsSceneReady())
    return CallLater(kLooksAgain, &LoginManager::AskWhereToPlay);
  if (AccountDeleteHandler::Instance()->AccountDeletionProgressShow()) {
    Of<AccountNotices>().disconnectedPopupNeedToShow = true;
    return Log::Info("MultiLoginCheckResponse : Not Showing PopUp : Due to Account Deletion In Progress");
  }
  Of<AccountNotices>().disconnectedPopupActive = true;
  ScreenFlow::Instance()->ShowPopup(EPopup::DISCONNECTED);
}
