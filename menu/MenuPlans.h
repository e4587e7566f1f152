#pragma once

#include <optional>

#include "app/EventKeys.h"

// What the menu opens by itself, once its popups are through: `OfPlayer<MenuPlans>()`. Set by whoever sends
// the player there from elsewhere.
struct MenuPlans {
  bool openStarMilestones = false, openDailyGoals = false, openFreerewards = false;
  std::optional<StoreScreenTabs> openStore;
};
