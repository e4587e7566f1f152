#pragma once

#include <string>

#include "engine/StoredValue.h"

// The maintenance state that the configuration's popup order announces.
struct AppUnderMaintenanceData {
  bool Is_UnderMaintainance = false;
  std::string UnderMaintainanceInfo = "Our server is under maintenance \n Please try again later";
};

// What everybody is told about the game itself: `Of<AppNotices>()`.
struct AppNotices {
  AppUnderMaintenanceData appUnderMaintenanceData;
  // Set when the player left for the store: what's new is told after the update.
  StoredValue<bool> PopupAfterUpdate{"_popupAfterUpdate"};

  // Nobody gets past the notice that asks for an update.
  static bool IsForceUpdateOn();
};
