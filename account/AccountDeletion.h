#pragma once

#include "net/LoginTypes.h"

// How the account stands on its way to deletion: `OfPlayer<AccountDeletion>()`.
struct AccountDeletion {
  ACCOUNT_STATE accountState = ACCOUNT_STATE::NONE;
  bool IsAccountRevoked = false;              // the player keeps it, and is being told so
  bool AccountDeletedFromAuthFailer = false;  // the server has refused the session meanwhile
  bool revokesAfterLogin = false;
  bool isRevoking = false;  // the server has been asked
};
