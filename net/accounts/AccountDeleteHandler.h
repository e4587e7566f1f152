#pragma once

#include "app/Singleton.h"
#include "net/LoginTypes.h"

// An account can be on its way to deletion, or blocked. Whoever comes to the menu with such an account is
// told so.
class AccountDeleteHandler : public WholeRun<AccountDeleteHandler> {
 public:
  // Takes down how the account stands, and with `showNow` tells it at once.
  void Chek_AccountStatus(ACCOUNT_STATE state, bool showNow);
  // Leaves the account for the login screen.
  void LogoutClicked();

  ACCOUNT_STATE accountState = ACCOUNT_STATE::NONE;
  bool IsAccountRevoked = false;              // in this run: nothing more is to be said
  bool AccountDeletionProgressShow = false;   // one of its popups is open, so others keep quiet
  bool AccountDeletedFromAuthFailer = false;  // the server refused the session meanwhile

 private:
  void OnInstance() override;
  void OnSceneChange(std::string from, std::string to);
  void Show();
};
