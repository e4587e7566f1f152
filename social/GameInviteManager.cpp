#include "social/GameInviteManager.h"

#include "account/AccountNotices.h"
#include "account/AppNotices.h"
#include "app/AppManager.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "net/CSocketRegisterEventListener.h"

COMPONENT(GameInviteManager);

void GameInviteManager::OnStart() {
  CSocketRegisterEventListener::Instance()->Register(PushReceiver::GameInviteManager,
                                                     ESocketCallType::AutoLogoutResponce,
                                                     {this, [this](const std::string&) { OnAutoLogout(); }});
}

void GameInviteManager::OnAutoLogout() {
  auto& notices = Of<AccountNotices>();
  bool isAtLogin = IsIn(EScene::Menu) && ScreenFlow::Instance()->curScreenId == int(EMenuScreens::LOGIN);
  if (notices.autoLogout || isAtLogin) return Log::Info("Auto Logout Popup: is already opened");
  notices.autoLogout = true;
  if (IsIn(EScene::Menu)) return CheckforAutoLogOut();
  if (auto match = LudoController::Instance()) return match->BackClicked();
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud);
}

void GameInviteManager::CheckforAutoLogOut() {
  // These notices leave no way to sign in anyway.
  bool isShutOut = AppNotices::Is_UnderMaintainance() || AppNotices::IsForceUpdateOn();
  if (!IsIn(EScene::Menu) || !Of<AccountNotices>().autoLogout || isShutOut) return;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::AUTOLOGOUT);
}
