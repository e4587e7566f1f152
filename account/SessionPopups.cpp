#include "account/SessionPopups.h"

#include "account/AccountNotices.h"
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "app/RefuseBackKey.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"

COMPONENT(DisconnectePopUp);
COMPONENT(AutoLogOut_PopUp);

namespace {

// Answers the notice that the account plays elsewhere.
struct DisconnectResponce {
  enum Action { PlayHere = 1, GiveUp };
  int action = 0;
  RECORD(action)
};

}  // namespace

void DisconnectePopUp::OnEnable() {
  Of<AccountNotices>().isAutoLogout = true;
}
void DisconnectePopUp::OnDisable() {
  Of<AccountNotices>().isAutoLogout = false;
  Of<AccountNotices>().disconnectedPopupActive = false;
}
void DisconnectePopUp::OnQuit() {
  GiveUp();
}

void DisconnectePopUp::BtnAct_Continue() {
  if (TellIfOffline()) return;
  SocketController::Emit(ESocketCallType::UserMultipleLogin, DisconnectResponce{DisconnectResponce::PlayHere},
                         SocketCallback(this, &DisconnectePopUp::ResponceExecuteCallback));
}

void DisconnectePopUp::ResponceExecuteCallback(const std::string&) {
  Close();
  LoginManager::Instance()->LoginClicked();
}

void DisconnectePopUp::BtnAct_Cancel() {
  if (TellIfOffline()) return;
  GiveUp();
  Close();
  LoginScreen::Open();
}

void DisconnectePopUp::GiveUp() {
  SocketController::Emit(ESocketCallType::UserMultipleLogin, DisconnectResponce{DisconnectResponce::GiveUp},
                         {});
  LoginManager::Instance()->ForgetAccount();
}

void AutoLogOut_PopUp::OnCreate() {
  Btn_Continue->onClick += Handler(this, &AutoLogOut_PopUp::BtnAct_Continue);
}
void AutoLogOut_PopUp::OnEnable() {
  Of<AccountNotices>().isAutoLogout = true;
  if (auto flow = ScreenFlow::Instance()) flow->checkForPopupClose();
}
void AutoLogOut_PopUp::OnDisable() {
  Of<AccountNotices>().isAutoLogout = Of<AccountNotices>().autoLogout = false;
}
void AutoLogOut_PopUp::OnPause(bool paused) {
  if (paused) BtnAct_Continue();
}

void AutoLogOut_PopUp::OnFrame() {
  auto flow = ScreenFlow::Instance();
  if (flow && !flow->IsPopActive() && Of<Input>().TakeBack()) RefuseBackKey();
}

void AutoLogOut_PopUp::BtnAct_Continue() {
  if (!InternetReachability::Instance()->IsReachable())
    return ToastManager::Instance()->ShowConnectionToast();
  LoginManager::Instance()->ForgetAccount();
  LoginScreen::Open();
}
