#pragma once

#include <string>

#include "app/config/StarMilestone.h"

// What the city's stars bring: `OfPlayer<StarMilestones>()`.
struct StarMilestones {
  ::StarMilestone StarMilestone, BussinessStarData;

  // How many rewards the player has reached and not yet taken.
  int Waiting() const;
  // The one that comes next; null after the last.
  const StarMilestoneData* Next() const;
  // How far it is: "58/75", and as a part from 0 to 1. After the last one the stars alone, and 1.
  std::string WayToNext() const;
  float PartOfWay() const;
  // Whether one that the player has reached still holds a reward of that kind.
  bool StarMilestoneRewrdAvailable(const std::string& type) const;
};
