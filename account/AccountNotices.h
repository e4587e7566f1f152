#pragma once

// Which notice about the account stands on the screen, or has to wait: only one speaks at a time.
// `Of<AccountNotices>()`
struct AccountNotices {
  bool isSwitchLogin = false, isAccountLinked = false;
  bool isAutoLogout = false;  // the session has ended, or another device has it
  bool autoLogout = false;    // the server has ended the session; until the notice of it is closed
  // The account is used on another device now.
  bool disconnectedPopupActive = false, disconnectedPopupNeedToShow = false;
};
