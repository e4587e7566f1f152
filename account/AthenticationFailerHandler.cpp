#include "account/AthenticationFailerHandler.h"

#include "account/AccountDeleteHandler.h"
#include "account/AccountNotices.h"
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "account/SocialSignIn.h"
#include "app/AppNotices.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/NoInternetPopup.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TutorialProgress.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(AthenticationFailerHandler);

namespace {
constexpr double kLooksAgain = 1;
}

void AthenticationFailerHandler::OnInstance() {
  CSocketHandler::Instance()->SocketConnectionActions +=
      Handler(this, &AthenticationFailerHandler::SocketConnected);
  Of<Scenes>().onChanged += Handler(this, &AthenticationFailerHandler::OnSceneChange);
}

void AthenticationFailerHandler::OnStart() {
  CSocketRegisterEventListener::Instance()->Register(PushReceiver::AthenticationFailerHandler,
                                                     ESocketCallType::AutoLogoutResponce,
                                                     {this, [this](const std::string&) { OnAutoLogout(); }});
}

void AthenticationFailerHandler::OnAutoLogout() {
  auto& notices = Of<AccountNotices>();
  bool isAtLogin = ScreenFlow::Instance()->IsOn(EMenuScreens::LOGIN);
  if (notices.autoLogout || isAtLogin) return Log::Info("Auto Logout Popup: is already opened");
  // The notice would go with the scene that the player is leaving.
  if (!SceneTransition::Instance()->IsSceneReady())
    return CallLater(kLooksAgain, &AthenticationFailerHandler::OnAutoLogout);
  notices.autoLogout = true;
  if (IsIn(EScene::Menu)) return CheckforAutoLogOut();
  SceneTransition::Instance()->GoToMenu(SceneTransitionType::Cloud);
}

void AthenticationFailerHandler::CheckforAutoLogOut() {
  // These notices leave no way to sign in anyway.
  bool isShutOut = AppNotices::Is_UnderMaintainance() || AppNotices::IsForceUpdateOn();
  if (!IsIn(EScene::Menu) || !Of<AccountNotices>().autoLogout || isShutOut) return;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::AUTOLOGOUT);
}

void AthenticationFailerHandler::SocketConnected(SOCKET_STATE state) {
  constexpr int kFromServer = 7;
  auto& error = CSocketHandler::Instance()->SocketCurrentError();
  if (state == SOCKET_STATE::Error && error && error->code == kFromServer &&
      error->message.find("authentication_failed") != std::string::npos)
    AuthenticationFailed();
}

void AthenticationFailerHandler::AuthenticationFailed() {
  auto deletion = AccountDeleteHandler::Instance();
  auto& notices = Of<AccountNotices>();
  if (notices.autoLogout) return;
  CSocketHandler::Instance()->StopReconnection();
  // Another notice about the account is open: it was about a session that is over.
  if (notices.isSwitchLogin || notices.isAutoLogout || notices.isAccountLinked) return ResetData();
  if (deletion->AccountDeletionProgressShow()) {
    OfPlayer<AccountDeletion>().AccountDeletedFromAuthFailer = true;
    return;
  }
  CBestHttpNetworkManager::Instance()->m_AuthToken.clear();
  Is_AuthFail = true;
  if (IsIn(EScene::Menu))
    ShowLoginScreen();
  else
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud);
}

void AthenticationFailerHandler::ResetData() {
  LoginManager::Instance()->ForgetAccount();
  LoginScreen::Open();
  // The next start is a first one again.
  for (auto key : {MyGamePrefs::BetaConsentPopUp, MyGamePrefs::WelcomePopUp, MyGamePrefs::ShowLoginAfterThis,
                   kSignInOffer})
    Of<Device>().Protected().Delete(key);
}

void AthenticationFailerHandler::OnSceneChange(std::string, std::string to) {
  if (Is_AuthFail && to == "Menu") ShowLoginScreen();
}

// Guests, and those with two accounts, are asked how to go on; the others come back by their provider.
Routine AthenticationFailerHandler::ShowLoginScreen() {
  co_await Seconds(0.2);
  if (!std::exchange(Is_AuthFail, false)) co_return;
  auto signIn = SocialSignIn::With(ThePlayer().LoginType);
  if (!signIn) {
    LoginScreen::Open();
    co_return;
  }
  // The server has just answered, though the next look at the connection may still be due.
  double end = TheLoop().Now() + InternetReachability::Instance()->pingTime + 1;
  co_await Until([end] { return InternetReachability::Instance()->IsReachable() || TheLoop().Now() > end; });
  if (!InternetReachability::Instance()->IsReachable())
    NoInternetPopup::Show(EConEnums::OnClickSplashFbLogin);
  // However the player leaves that popup: without a session they'd never be online again.
  co_await Until([] { return InternetReachability::Instance()->IsReachable() && IsIn(EScene::Menu); });
  if (!CBestHttpNetworkManager::Instance()->m_AuthToken.empty()) co_return;
  ScreenFlow::Instance()->closeLastPopup();
  signIn->Login();
}
