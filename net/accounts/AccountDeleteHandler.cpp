/*
 * Remembers the deletion state of the account and shows the matching popup, either at once when
 * the state is set or on entering the Menu scene with a network. Logging out clears the state.
 */
#include "net/accounts/AccountDeleteHandler.h"

#include "app/AppManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/accounts/LoginScreen.h"

COMPONENT(AccountDeleteHandler);

void AccountDeleteHandler::OnInstance() {
  Of<Scenes>().onChanged += Handler(this, &AccountDeleteHandler::OnSceneChange);
}

void AccountDeleteHandler::OnSceneChange(std::string, std::string to) {
  if (to == "Menu" && InternetReachability::Instance()->IsAvailableNet()) Show();
}

void AccountDeleteHandler::Chek_AccountStatus(ACCOUNT_STATE state, bool showNow) {
  accountState = state;
  AccountDeletedFromAuthFailer = false;
  if (showNow) Show();
}

// A requested deletion shows the progress popup if the configuration has ProfileDeleteBtn on, and
// otherwise the same popup as a blocked account. Other states show nothing.
void AccountDeleteHandler::Show() {
  if (IsAccountRevoked) return;
  bool canRevoke = AppManager::Instance()->GameConfigRef().start.ProfileDeleteBtn;
  if (accountState == ACCOUNT_STATE::REQUESTED && canRevoke)
    ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELREQINPROGRESS);
  else if (accountState == ACCOUNT_STATE::REQUESTED || accountState == ACCOUNT_STATE::BLOCKED)
    ScreenFlow::Instance()->ShowPopup(EPopup::ACCOUNT_DELBLOCKED);
}

void AccountDeleteHandler::LogoutClicked() {
  // If the logout is turned down, the state stays, and the next visit to the menu can show the
  // popup again.
  if (!LoginManager::Instance()->LogoutClicked()) return;
  accountState = ACCOUNT_STATE::NONE;
  AccountDeletionProgressShow = false;
  LoginScreen::Open();
}
