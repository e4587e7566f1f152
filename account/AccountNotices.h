#pragma once

// Which notice about the account stands on the screen, or has to wait: only one speaks at a time.
// `Of<AccountNotices>()`
struct AccountNotices {
  bool isSwitchLogin = false, isAccountLinked = false;
  bool isAutoLogout = false;  // one that ends the session here
  bool autoLogout = false;    // the server has ended it, and the menu is to say so
  // The account is used on another device now.
  bool disconnectedPopupActive = false, disconnectedPopupNeedToShow = false;
};
