#pragma once

#include "engine/core/Operation.h"

// Tells who counts stars of each that the player has just collected: `Of<StarSystem>()`. How many there are
// in all stands in the profile.
class StarSystem {
 public:
  Event<int> onStars;
  void UpdateStar(int incrementBy) { onStars(incrementBy); }
};
