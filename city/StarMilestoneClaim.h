#pragma once

#include <string>

#include "app/config/StarMilestone.h"
#include "base/Record.h"

// Body of POST "/user/claim_star_rewards"; all numbers as text, empty when not meant.
struct CCliamStarData {
  std::string stars;
  std::string index;
  std::string isBusinessCompleted;  // "1" for a milestone of the city
  RECORD(stars, index, isBusinessCompleted)
};

struct StarMilestoneClaimData {
  StarMilestoneRewards starMilestone;
  RECORD(starMilestone)
};

// The reward just granted.
struct StarMilestoneClaim {
  StarMilestoneClaimData data;
  RECORD(data)
};
