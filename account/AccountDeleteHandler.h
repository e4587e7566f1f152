#pragma once

#include "account/AccountDeletion.h"
#include "engine/core/Singleton.h"

struct CRestErrorResponse;
struct CRestResponse;

// An account can be on its way to deletion, or blocked. Whoever comes to the menu with such an account is
// told so.
class AccountDeleteHandler : public WholeRun<AccountDeleteHandler> {
 public:
  // Takes down how the account stands, and with `showNow` tells it at once.
  void Chek_AccountStatus(ACCOUNT_STATE state, bool showNow);
  // The player keeps the account after all.
  void Revoke();
  Event<> onKept;  // and knows it
  // Nothing can be done with the account but to leave it.
  static bool IsShutOut();
  // Leaves the account for the login screen.
  void LogoutClicked();

  // One of its popups is open, so others keep quiet.
  bool AccountDeletionProgressShow() const { return bool(shown); }
  Ref<Component> shown;

 private:
  void OnInstance() override;
  void OnStart() override;
  void OnSceneChange(std::string from, std::string to);
  void OnLogin();
  void OnRevoked(const CRestResponse& reply);
  void OnRefused(const CRestErrorResponse& reply);
  void CloseShown();
  void Show();
};
