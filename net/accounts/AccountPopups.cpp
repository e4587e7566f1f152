/*
 * Runs the dialogs about an account that is being deleted, taken back, blocked or linked to a
 * second sign-in. Each binds its buttons in OnCreate after the base class has bound the back key,
 * and the buttons for deleting, revoking, linking and leaving check the connection first. Results
 * go into flags of AccountDeleteHandler and AppManager, which AthenticationFailerHandler reads to
 * see whether a notice is already open. Leaving the account ends in LogoutClicked, while a newly
 * linked one logs in again through LoginManager.
 */
#include "net/accounts/AccountPopups.h"

#include "app/AppManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/UrlLink.h"
#include "net/accounts/AccountDeleteHandler.h"
#include "net/accounts/SocialSignIn.h"

COMPONENT(AccountDeletePopup);
COMPONENT(AccountDeletionInProgressPopUP);
COMPONENT(AccountRevokedPopUp);
COMPONENT(AccountBlockedDelPopUp);
COMPONENT(AccountLinked_PopUp);

namespace {

struct UserIdBody {
  std::string userId;
  RECORD(userId)
};

PlayerProfile& Profile() {
  return *AppManager::Instance()->playerProfile;
}

// Beside Facebook; nobody has three ways of signing in.
bool WithApple() {
  // isLoggedIn is already true while the server still judges a new sign-in, because
  // SocialSignIn::OnAnswer sets it first. So the provider that is just being linked counts here.
  return SocialSignIn::With(ELoginType::APPLE)->isLoggedIn;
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

void AccountPopup::OnFailed(const CRestErrorResponse& reply) {
  // Status 0 alone is not enough for the no-internet popup: the device must be offline too. Status
  // 500, or status 0 while online, gets the toast.
  if (reply.Status == 0 && !InternetReachability::Instance()->IsAvailable())
    ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET);
  else
    ToastManager::Instance()->ShowToast("Something Went Wrong");
}

void QuestionPopup::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Continue->onClick += Handler(this, &QuestionPopup::BtnAct_Continue);
  Btn_Cancel->onClick += Handler(this, &QuestionPopup::BtnAct_Cancel);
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

// The logout waits for the server's consent. A failed request leaves the player logged in and this
// popup open.
void AccountDeletePopup::OnAccepted(const CRestResponse&) {
  Close();
  AccountDeleteHandler::Instance()->LogoutClicked();
}

void AccountDeletionInProgressPopUP::OnCreate() {
  AccountPopup::OnCreate();
  // While this is set, AuthenticationFailed only notes the lost session in
  // AccountDeletedFromAuthFailer and neither closes a popup nor changes the scene.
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
  // AccountDeletionProgressShow stays set here, so a refused session is still held back until
  // AccountRevokedPopUp::OnBack clears both flags.
  AccountDeleteHandler::Instance()->IsAccountRevoked = true;
  Close();
  ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELREVOKE);
}

void AccountDeletionInProgressPopUP::OnRefused(const CRestErrorResponse& reply) {
  // The reason is found by words in the raw reply. "deleted" is tried first, so a text with both
  // words counts as deleted. Only "revoked!" with its exclamation mark leads to the logout screen,
  // and anything else is an ordinary failure.
  auto says = [&](const char* word) { return reply.Data.find(word) != std::string::npos; };
  if (says("deleted")) return ToastManager::Instance()->ShowToast("Account has been Deleted");
  if (!says("revoked!")) return OnFailed(reply);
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
  // Both flags fall before the status is noted, and `false` keeps Chek_AccountStatus from telling
  // it at once while this popup is still open.
  deletion->IsAccountRevoked = deletion->AccountDeletionProgressShow = false;
  deletion->Chek_AccountStatus(ACCOUNT_STATE::REVOKED, false);
  Close();
  // What had to wait for this one.
  auto login = LoginManager::Instance();
  // Reading and clearing in one go lets the delayed check run once. When it was waiting, the
  // referral data and the popup queue are left out this time.
  if (std::exchange(login->disconnectedPopupNeedToShow, false)) return login->MultiLoginCheckResponse("");
  login->GetReferANdEarnReferalListData();
  if (auto queue = PopupOrderManager::Instance()) queue->AddPopupsToList();
}

void AccountBlockedDelPopUp::OnCreate() {
  AccountPopup::OnCreate();
  AccountDeleteHandler::Instance()->AccountDeletionProgressShow = true;
  termsOfuseBtn->onClick += Handler(this, &AccountBlockedDelPopUp::OnTerms);
  contactBtn->onClick += Handler(this, &AccountBlockedDelPopUp::OnContact);
  closeBtn->onClick += Handler(this, &AccountBlockedDelPopUp::OnClose);
}

void AccountBlockedDelPopUp::OnTerms() {
  if (HasConnection()) Of<Device>().OpenAddress(UrlLink::termsOfService);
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
  descriptionText->SetTerm("ui.account.linked-text", {WithApple() ? "Apple" : "Google"});
}
void AccountLinked_PopUp::OnEnable() {
  // While this is set, AuthenticationFailed closes the last popup, forgets the account and goes to
  // the login screen.
  AppManager::Instance()->isAccountLinked = true;
}
void AccountLinked_PopUp::OnDisable() {
  if (auto app = AppManager::Instance()) app->isAccountLinked = false;
}

void AccountLinked_PopUp::BtnAct_Continue() {
  if (!HasConnection()) return;
  // The sign-in has left LoginType at the new provider alone: a FACEBOOK player who adds Google
  // has GOOGLE by now. The joined type must be in place before the profile goes to the server and
  // the login follows.
  Profile().LoginType = WithApple() ? ELoginType::FACEBOOK_AND_APPLE : ELoginType::FACEBOOK_AND_GOOGLE;
  Close();
  LoginManager::Instance()->UpdateProfileOnServer();
  LoginManager::Instance()->LoginClicked();
}
