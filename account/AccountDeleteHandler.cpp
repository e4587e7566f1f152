/*
 * Leads a player whose account is blocked or about to be deleted through the popups that say so,
 * and takes a deletion back on request. The state lives in the player's AccountDeletion, and
 * Show() turns it into at most one popup. Revoke() asks the server directly, or goes through a
 * login first if the session was refused; OnLogin() then resumes it. Success replaces the popup
 * held in `shown` with the one Show() picks next.
 */
#include "account/AccountDeleteHandler.h"

#include "account/AccountNotices.h"
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "account/PlayerSession.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/FailedRequest.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ScreenLinker.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(AccountDeleteHandler);

namespace {

struct UserIdBody {
  std::string userId;
  RECORD(userId)
};

bool HasToDecide() {
  auto account = AccountDeleteHandler::Instance();
  return account && account->AccountDeletionProgressShow();
}
// The lambda runs whenever the popup order asks, so it sees the state of that moment.
const KeepsPopupsBack notices{[] { return Of<AccountNotices>().disconnectedPopupActive || HasToDecide(); }};

}  // namespace

void AccountDeleteHandler::OnInstance() {
  Of<Scenes>().onChanged += Handler(this, &AccountDeleteHandler::OnSceneChange);
}

void AccountDeleteHandler::OnStart() {
  LoginManager::Instance()->onLoginSuccessfully += Handler(this, &AccountDeleteHandler::OnLogin);
  CSocketRegisterEventListener::Instance()->hasToDecide = HasToDecide;
}

void AccountDeleteHandler::OnSceneChange(std::string, std::string to) {
  // Offline nothing is shown; the next change to the menu looks again.
  if (to == "Menu" && InternetReachability::Instance()->IsReachable()) Show();
}

void AccountDeleteHandler::Chek_AccountStatus(ACCOUNT_STATE state, bool showNow) {
  auto& deletion = OfPlayer<AccountDeletion>();
  deletion.accountState = state;
  deletion.AccountDeletedFromAuthFailer = false;
  if (showNow) Show();
}

void AccountDeleteHandler::Show() {
  auto& deletion = OfPlayer<AccountDeletion>();
  // Comes first because accountState can still say REQUESTED after a successful revoke; it changes
  // only when the player closes the popup.
  if (deletion.IsAccountRevoked) return void(ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELREVOKE));
  if (IsShutOut())
    ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELBLOCKED);
  else if (deletion.accountState == ACCOUNT_STATE::REQUESTED)
    ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELREQINPROGRESS);
}

bool AccountDeleteHandler::IsShutOut() {
  ACCOUNT_STATE state = OfPlayer<AccountDeletion>().accountState;
  bool canRevoke = TheConfig().start.ProfileDeleteBtn;
  // Example: REQUESTED with ProfileDeleteBtn off counts as shut out and gets the blocked popup;
  // with it on, the player gets the one that offers to revoke.
  return state == ACCOUNT_STATE::BLOCKED || (state == ACCOUNT_STATE::REQUESTED && !canRevoke);
}

void AccountDeleteHandler::Revoke() {
  auto& deletion = OfPlayer<AccountDeletion>();
  if (deletion.AccountDeletedFromAuthFailer) {
    // The server listens to nobody without a session.
    deletion.revokesAfterLogin = true;
    return LoginManager::Instance()->LoginClicked();
  }
  // The second of two requests would be refused, and lead to the login.
  if (std::exchange(deletion.isRevoking, true)) return;
  // Both callbacks reset isRevoking; if one didn't, later calls would return above without asking.
  RestAPI::Call(NetworkConstant::ACCOUNT_DELETE_REVOKE, "PUT", UserIdBody{ThePlayer().UserId()},
                Handler(this, &AccountDeleteHandler::OnRevoked),
                Handler(this, &AccountDeleteHandler::OnRefused));
}

void AccountDeleteHandler::OnLogin() {
  auto& deletion = OfPlayer<AccountDeletion>();
  // Has to be cleared before Revoke(), which would otherwise ask for a login again instead of
  // calling the server.
  deletion.AccountDeletedFromAuthFailer = false;
  // The exchange uses the wish up, so a later login doesn't revoke once more.
  if (std::exchange(deletion.revokesAfterLogin, false)) Revoke();
}

void AccountDeleteHandler::OnRevoked(const CRestResponse&) {
  OfPlayer<PlayerSession>().loginStreak.data.accDelState = int(ACCOUNT_STATE::REVOKED);
  auto& deletion = OfPlayer<AccountDeletion>();
  deletion.isRevoking = false;
  deletion.IsAccountRevoked = true;
  // Closes the old popup before Show(), since a new one enters itself in `shown` when created and
  // would be the one closed.
  CloseShown();
  Show();
}

void AccountDeleteHandler::OnRefused(const CRestErrorResponse& reply) {
  OfPlayer<AccountDeletion>().isRevoking = false;
  auto says = [&](const char* word) { return reply.Data.find(word) != std::string::npos; };
  // Tested first, so a reply with both words counts as deleted. The popup stays open here, unlike
  // in the "revoked!" case.
  if (says("deleted")) return ToastManager::Instance()->ShowToast("Account has been Deleted");
  if (!says("revoked!")) return TellWhy(reply);
  CloseShown();
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::AUTOLOGOUT);
}

void AccountDeleteHandler::CloseShown() {
  // `shown` is emptied before the popup closes, so a second call finds nothing to close.
  if (auto popup = std::exchange(shown, nullptr))
    popup->Get<PopupLinker>()->CurrentPopupClose(popup->Object());
}

void AccountDeleteHandler::LogoutClicked() {
  if (!LoginManager::Instance()->LogoutClicked()) return;
  LoginScreen::Open();
}
