#pragma once

#include <string>
#include <vector>

#include "base/Record.h"

struct StarMilestoneRewards {
  std::string categories;
  std::string type;  // "coins", "gems" or "energy"
  int count = 0;
  bool claimed = false;
  RECORD(categories, type, count, claimed)
};

struct StarMilestoneData {
  int starLevel = 0;
  std::vector<StarMilestoneRewards> rewards;
  RECORD(starLevel, rewards)
};

// In the configuration, and what answers the questions for the player's star and business milestones.
struct StarMilestone {
  std::vector<StarMilestoneData> data;
  RECORD(data)
};
