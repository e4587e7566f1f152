#pragma once

#include <string>

#include "account/LoginRecords.h"

// The player's time in the account, from one login to the logout: `OfPlayer<PlayerSession>()`.
struct PlayerSession {
  LoginStreak loginStreak;      // what the last login answered
  bool isOfflineLogin = false;  // playing without the server, with what was known of the player last

  // Apple tells a name with the first sign-in alone; the server keeps it.
  std::string appleName, appleNameFromSDK;
  std::string PlayerOriginContry = "null";
  // The player signs in to go on with the same account.
  bool IsLoginSettings = false;
};

// On the device: there from the first sign-in on; and 1 from a change of accounts until the login that
// follows.
inline constexpr const char *kSignedInBefore = "FTUELogin", *kChangesAccount = "ComingFromSwitchLogin";
// And what the player has still to read: of a refund, and of which warning.
inline constexpr const char *kUnreadRefund = "unreadRefund", *kUnreadWarning = "unreadWarning";
