#pragma once

#include <string>

#include "app/config/StarMilestone.h"

// What the city's stars bring: `OfPlayer<StarMilestones>()`.
struct StarMilestones {
  ::StarMilestone StarMilestone, BussinessStarData;

  // Whether one that the player has reached still holds a reward of that kind.
  bool StarMilestoneRewrdAvailable(const std::string& type) const;
};
