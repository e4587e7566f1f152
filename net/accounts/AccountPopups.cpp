#include "net/accounts/AccountPopups.h"

#include "app/AppManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/LoginRecords.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"
#include "net/accounts/AccountDeleteHandler.h"
#include "net/accounts/SocialSignIn.h"

COMPONENT(AccountDeletePopup);
COMPONENT(AccountDeletionInProgressPopUP);
COMPONENT(AccountRevokedPopUp);
COMPONENT(AccountBlockedDelPopUp);
COMPONENT(AccountLinked_PopUp);
COMPONENT(SwitchLogin_PopUp);
COMPONENT(DisconnectePopUp);
COMPONENT(AutoLogOut_PopUp);
COMPONENT(LoginWithFb_PopUp);
COMPONENT(FbLoginRewardPopUp);

namespace {

// Answers the notice that the account plays elsewhere.
struct DisconnectResponce {
  enum Action { PlayHere = 1, GiveUp };
  int action = 0;
  RECORD(action)
};

struct UserIdBody {
  std::string userId;
  RECORD(userId)
};

PlayerProfile& Profile() {
  return *AppManager::Instance()->playerProfile;
}

// The kind and amount that a reward of one kind has: whichever is more than nothing, in this order.
std::pair<std::string, int> OnlyReward(const FbLoginReward& reward) {
  if (reward.Coins > 0) return {"icons/coin", reward.Coins};
  if (reward.Bricks > 0) return {"icons/brick", reward.Bricks};
  if (reward.Gems > 0) return {"icons/gem", reward.Gems};
  return {"icons/energy", reward.Energy};
}

}  // namespace

void AccountPopup::OnCreate() {
  if (auto link = Get<PopupLinker>()) link->onBack += Handler(this, &AccountPopup::OnBack);
}
void AccountPopup::Close() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}
bool AccountPopup::HasConnection() {
  return InternetReachability::Instance()->IsConnectionAvailable(true);
}
void AccountPopup::Refuse() {
  ToastManager::Instance()->ShowToast("Back key functionality is not available!");
}

void AccountDeletePopup::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Delete->onClick += Handler(this, &AccountDeletePopup::BtnAct_Delete);
  Btn_Later->onClick += Handler(this, &AccountDeletePopup::Close);
}

void AccountDeletePopup::BtnAct_Delete() {
  AccountDeleteHandler::Instance()->IsAccountRevoked = false;
  if (!HasConnection()) return;
  RestAPI::Call(NetworkConstant::ACCOUNT_DELETE_REQUEST, "DELETE",
                Handler(this, &AccountDeletePopup::OnAccepted), Handler(this, &AccountDeletePopup::OnFailed));
}

void AccountDeletePopup::OnAccepted(const CRestResponse&) {
  Close();
  AccountDeleteHandler::Instance()->LogoutClicked();
}

void AccountDeletePopup::OnFailed(const CRestErrorResponse&) {
  ToastManager::Instance()->ShowToast("Something Went Wrong");
}

void AccountDeletionInProgressPopUP::OnCreate() {
  AccountPopup::OnCreate();
  AccountDeleteHandler::Instance()->AccountDeletionProgressShow = true;
  Btn_Revoke->onClick += Handler(this, &AccountDeletionInProgressPopUP::BtnAct_Revoke);
  Btn_Close->onClick += Handler(this, &AccountDeletionInProgressPopUP::BtnAct_Close);
}

void AccountDeletionInProgressPopUP::BtnAct_Revoke() {
  bool isSessionOver = AccountDeleteHandler::Instance()->AccountDeletedFromAuthFailer;
  if (isSessionOver ? !InternetReachability::Instance()->IsAvailableNet() : !HasConnection()) return;
  RestAPI::Call(NetworkConstant::ACCOUNT_DELETE_REVOKE, "PUT", UserIdBody{Profile().UserId()},
                Handler(this, &AccountDeletionInProgressPopUP::OnRevoked),
                Handler(this, &AccountDeletionInProgressPopUP::OnRefused));
}

void AccountDeletionInProgressPopUP::OnRevoked(const CRestResponse&) {
  AccountDeleteHandler::Instance()->IsAccountRevoked = true;
  Close();
  ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELREVOKE);
}

void AccountDeletionInProgressPopUP::OnRefused(const CRestErrorResponse& reply) {
  auto says = [&](const char* word) { return reply.Data.find(word) != std::string::npos; };
  if (says("deleted")) return ToastManager::Instance()->ShowToast("Account has been Deleted");
  if (!says("revoked!")) return ToastManager::Instance()->ShowToast("Something Went Wrong");
  AccountDeleteHandler::Instance()->AccountDeletionProgressShow = false;
  Close();
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::AUTOLOGOUT);
}

void AccountDeletionInProgressPopUP::BtnAct_Close() {
  if (!InternetReachability::Instance()->IsAvailableNet())
    return ToastManager::Instance()->ShowConnectionToast();
  Close();
  AccountDeleteHandler::Instance()->LogoutClicked();
}

void AccountRevokedPopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Ok->onClick += Handler(this, &AccountRevokedPopUp::OnBack);
}

void AccountRevokedPopUp::OnBack() {
  auto deletion = AccountDeleteHandler::Instance();
  deletion->IsAccountRevoked = deletion->AccountDeletionProgressShow = false;
  deletion->Chek_AccountStatus(ACCOUNT_STATE::REVOKED, false);
  Close();
  // What had to wait for this one.
  auto login = LoginManager::Instance();
  if (!std::exchange(login->disconnectedPopupNeedToShow, false)) return;
  login->disconnectedPopupActive = true;
  ScreenFlow::Instance()->ShowPopup(EPopup::DISCONNECTED);
}

void AccountBlockedDelPopUp::OnCreate() {
  AccountPopup::OnCreate();
  AccountDeleteHandler::Instance()->AccountDeletionProgressShow = true;
  termsOfuseBtn->onClick += Handler(this, &AccountBlockedDelPopUp::OnTerms);
  contactBtn->onClick += Handler(this, &AccountBlockedDelPopUp::OnContact);
  closeBtn->onClick += Handler(this, &AccountBlockedDelPopUp::OnClose);
}

void AccountBlockedDelPopUp::OnTerms() {
  if (HasConnection()) Of<Device>().OpenAddress(AppManager::Instance()->GameConfigRef().start.privacyPolicy);
}

void AccountBlockedDelPopUp::OnContact() {
  if (!HasConnection()) return;
  Unbuilt("ContactUsScreen");
  Of<Device>().OpenAddress("mailto:" + AppManager::Instance()->GameConfigRef().start.supportEmail);
}

void AccountBlockedDelPopUp::OnClose() {
  if (!InternetReachability::Instance()->IsAvailableNet())
    return ToastManager::Instance()->ShowConnectionToast();
  Close();
  AccountDeleteHandler::Instance()->LogoutClicked();
}

void AccountLinked_PopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Continue->onClick += Handler(this, &AccountLinked_PopUp::BtnAct_Continue);
}
void AccountLinked_PopUp::OnEnable() {
  AppManager::Instance()->isAccountLinked = true;
}
void AccountLinked_PopUp::OnDisable() {
  if (auto app = AppManager::Instance()) app->isAccountLinked = false;
}

void AccountLinked_PopUp::BtnAct_Continue() {
  if (!HasConnection()) return;
  PlayerProfile& profile = Profile();
  bool withApple = SocialSignIn::With(ELoginType::APPLE)->isLoggedIn;
  profile.LoginType = withApple ? ELoginType::FACEBOOK_AND_APPLE : ELoginType::FACEBOOK_AND_GOOGLE;
  Close();
  LoginManager::Instance()->UpdateProfileOnServer();
  LoginManager::Instance()->LoginClicked();
}

void SwitchLogin_PopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Continue->onClick += Handler(this, &SwitchLogin_PopUp::BtnAct_Continue);
  Btn_Cancel->onClick += Handler(this, &SwitchLogin_PopUp::BtnAct_Cancel);
}
void SwitchLogin_PopUp::OnEnable() {
  AppManager::Instance()->isSwitchLogin = true;
}
void SwitchLogin_PopUp::OnDisable() {
  if (auto app = AppManager::Instance()) app->isSwitchLogin = false;
}
void SwitchLogin_PopUp::OnPause(bool paused) {
  if (paused) BtnAct_Cancel();
}

void SwitchLogin_PopUp::BtnAct_Continue() {
  if (!HasConnection()) return;
  PlayerProfile& profile = Profile();
  for (auto& signIn : LoginManager::Instance()->signIns)
    if (signIn->provider != profile.intendedLoginType && signIn->isLoggedIn) signIn->Logout();
  profile.LoginType = profile.intendedLoginType;
  Of<Device>().Protected().Set("OldId", profile.UserId());
  Of<Device>().Protected().Set("ComingFromSwitchLogin", 1);
  profile.setDefaultValues();
  Close();
  LoginManager::Instance()->LoginClicked();
}

void SwitchLogin_PopUp::BtnAct_Cancel() {
  PlayerProfile& profile = Profile();
  SocialSignIn::With(profile.intendedLoginType)->Logout();
  // Whoever is still signed in goes on playing, else the guest.
  profile.LoginType = ELoginType::GUEST;
  for (auto& signIn : LoginManager::Instance()->signIns)
    if (signIn->isLoggedIn) profile.LoginType = signIn->provider;
  Close();
}

void DisconnectePopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Continue->onClick += Handler(this, &DisconnectePopUp::BtnAct_Continue);
  Btn_Cancel->onClick += Handler(this, &DisconnectePopUp::BtnAct_Cancel);
}
void DisconnectePopUp::OnEnable() {
  AppManager::Instance()->isAutoLogout = true;
}
void DisconnectePopUp::OnDisable() {
  if (auto app = AppManager::Instance()) app->isAutoLogout = false;
  if (auto login = LoginManager::Instance()) login->disconnectedPopupActive = false;
}

void DisconnectePopUp::BtnAct_Continue() {
  if (!HasConnection()) return;
  SocketController::Emit(ESocketCallType::UserMultipleLogin, DisconnectResponce{DisconnectResponce::PlayHere},
                         SocketCallback(this, &DisconnectePopUp::ResponceExecuteCallback));
}

void DisconnectePopUp::ResponceExecuteCallback(const std::string&) {
  Close();
  LoginManager::Instance()->LoginClicked();
}

void DisconnectePopUp::BtnAct_Cancel() {
  if (!HasConnection()) return;
  SocketController::Emit(ESocketCallType::UserMultipleLogin, DisconnectResponce{DisconnectResponce::GiveUp},
                         {});
  LoginManager::Instance()->ForgetAccount();
  Close();
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::LOGIN);
}

void AutoLogOut_PopUp::OnCreate() {
  Btn_Continue->onClick += Handler(this, &AutoLogOut_PopUp::BtnAct_Continue);
}
void AutoLogOut_PopUp::OnEnable() {
  if (auto app = AppManager::Instance()) app->isAutoLogout = true;
  if (auto flow = ScreenFlow::Instance()) flow->checkForPopupClose();
}
void AutoLogOut_PopUp::OnDisable() {
  if (auto app = AppManager::Instance()) app->isAutoLogout = app->autoLogout = false;
}
void AutoLogOut_PopUp::OnPause(bool paused) {
  if (paused) BtnAct_Continue();
}

void AutoLogOut_PopUp::BtnAct_Continue() {
  if (!InternetReachability::Instance()->IsAvailableNet())
    return ToastManager::Instance()->ShowConnectionToast();
  LoginManager::Instance()->ForgetAccount();
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::LOGIN);
}

void LoginWithFb_PopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Guest->onClick += Handler(this, &LoginWithFb_PopUp::BtnAct_Guest);
  Btn_Fb->onClick += Handler(this, &LoginWithFb_PopUp::BtnAct_Fb);
  auto& start = AppManager::Instance()->GameConfigRef().start;
  FBreward->Set("+" + std::to_string(start.fbreward));
  FBRewardImg->SetArt(start.fbrewardtype == 0   ? "icons/coin"
                      : start.fbrewardtype == 1 ? "icons/brick"
                      : start.fbrewardtype == 3 ? "icons/energy"
                                                : "icons/gem");
}

void LoginWithFb_PopUp::BtnAct_Guest() {
  Profile().LoginType = ELoginType::GUEST;
  LoginManager::Instance()->LoginClicked();
}

void LoginWithFb_PopUp::BtnAct_Fb() {
  if (!InternetReachability::Instance()->IsAvailable())
    return void(ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET));
  SocialSignIn::With(ELoginType::FACEBOOK)->Login();
}

void FbLoginRewardPopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Ok->onClick += Handler(this, &FbLoginRewardPopUp::collectReward);
  auto& streak = AppManager::Instance()->loginStreak;
  if (!streak || !streak->data.fbLoginReward) return;
  auto [art, amount] = OnlyReward(*streak->data.fbLoginReward);
  Text_RewardValue->Set(std::to_string(amount));
  Img_Icon->SetArt(art);
}

void FbLoginRewardPopUp::collectReward() {
  auto& streak = AppManager::Instance()->loginStreak;
  bool isDue =
      streak && streak->data.fbLoginReward && std::exchange(streak->data.fbLoginReward->IsFbReward, false);
  if (isDue) Unbuilt("GenericEconomyHeaderController.PlayCollectAnimation");
  LoginManager::Instance()->InvokeUserProfile(false);
  Close();
}
