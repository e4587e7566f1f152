/*
 * Takes the player back to a login when the server refuses the session. A socket error starts it.
 * An open popup about the account either holds it back or sends it straight to the login screen;
 * otherwise Is_AuthFail carries the failure into the menu, where ShowLoginScreen uses it up.
 */
#include "net/accounts/AthenticationFailerHandler.h"

#include "app/AppManager.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "net/CSocketHandler.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/accounts/AccountDeleteHandler.h"
#include "net/accounts/SocialSignIn.h"

COMPONENT(AthenticationFailerHandler);

void AthenticationFailerHandler::OnInstance() {
  CSocketHandler::Instance()->SocketConnectionActions +=
      Handler(this, &AthenticationFailerHandler::SocketConnected);
  Of<Scenes>().onChanged += Handler(this, &AthenticationFailerHandler::OnSceneChange);
}

void AthenticationFailerHandler::SocketConnected(SOCKET_STATE state) {
  auto& error = CSocketHandler::Instance()->SocketCurrentError();
  if (state != SOCKET_STATE::Error || !error ||
      error->message.find("authentication_failed") == std::string::npos)
    return;
  AuthenticationFailed();
}

void AthenticationFailerHandler::AuthenticationFailed() {
  auto app = AppManager::Instance();
  auto deletion = AccountDeleteHandler::Instance();
  if (app->autoLogout) return;
  CSocketHandler::Instance()->StopReconnection();
  if (deletion->AccountDeletionProgressShow) {
    deletion->AccountDeletedFromAuthFailer = true;
    return;
  }
  // Another notice about the account is open: it was about a session that is over.
  if (app->isSwitchLogin || app->isAutoLogout || app->isAccountLinked) {
    ScreenFlow::Instance()->closeLastPopup();
    LoginManager::Instance()->ForgetAccount();
    return ScreenFlow::Instance()->ShowScreen(EMenuScreens::LOGIN);
  }
  // Set before the scene change, so that OnSceneChange finds it when the menu arrives.
  Is_AuthFail = true;
  if (IsIn(EScene::Menu))
    ShowLoginScreen();
  else
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud);
}

void AthenticationFailerHandler::OnSceneChange(std::string, std::string to) {
  if (Is_AuthFail && to == "Menu") ShowLoginScreen();
}

Routine AthenticationFailerHandler::ShowLoginScreen() {
  co_await Seconds(0.2);
  // Two failures within the 0.2 seconds start two routines; the first takes the flag and the
  // second ends here.
  if (!std::exchange(Is_AuthFail, false)) co_return;
  ELoginType type = AppManager::Instance()->playerProfile->LoginType;
  // A single type such as GOOGLE finds its provider, and Login then goes on silently.
  // FACEBOOK_AND_GOOGLE is no provider's own type, so With gives null and the login screen comes.
  if (auto signIn = SocialSignIn::With(type))
    signIn->Login();
  else
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::LOGIN);
}
