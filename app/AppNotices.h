#pragma once

#include <string>

#include "engine/StoredValue.h"

// What everybody is told about the game itself: `Of<AppNotices>()`.
struct AppNotices {
  // The servers are being worked on: the configuration says so, whether its notice is seen or not.
  static bool Is_UnderMaintainance();
  static std::string UnderMaintainanceInfo();

  // Set when the player left for the store: what's new is told after the update.
  StoredValue<bool> PopupAfterUpdate{"_popupAfterUpdate"};

  // Nobody gets past the notice that asks for an update.
  static bool IsForceUpdateOn();
};
