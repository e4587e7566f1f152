#pragma once

#include <optional>
#include <string>

#include "app/EventKeys.h"

// What the menu opens by itself, once its popups are through: `OfPlayer<MenuPlans>()`. Set by whoever sends
// the player there from elsewhere.
struct MenuPlans {
  bool openStarMilestones = false, openDailyGoals = false, openFreerewards = false;
  bool openSpinWheel = false, openInvitations = false, openFriends = false, openCity = false;
  bool openStarBoard = false, openProfileEditor = false;
  std::optional<EMenuUI> lobby;  // GOTOONLINE2P, GOTOONLINE4P or GOTOPWF
  std::optional<StoreScreenTabs> openStore;
  std::string challenge;  // a friend to play with, by user id
  // The player has tapped just that: it opens at once, and the popups come when they are back from there.
  bool isAtOnce = false;
};
