#pragma once

#include <string>

// What becomes of the energy that the server gives to whoever has none (`City::CanHaveFreeEnergy`):
// `OfPlayer<FreeEnergy>()`.
struct FreeEnergy {
  std::string actionToDO;  // what the player wants to do with it: "gotocity", "gotoship", "raid", "collect"
  bool FreeEnergyRewardsSuccess = false;  // it was granted; the next profile brings it
};
