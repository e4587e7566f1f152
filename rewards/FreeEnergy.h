#pragma once

#include <string>

// What becomes of the energy that the server gives to whoever has none (`City::CanHaveFreeEnergy`):
// `OfPlayer<FreeEnergy>()`.
struct FreeEnergy {
  // What the player wants to do with it: "gotocity", "gotoship", "raid", "collect" or "hirepolice".
  std::string actionToDO;
  bool isOnItsWay = false;                // asked for, and not yet in the player's balance
  bool FreeEnergyRewardsSuccess = false;  // it was granted; the next profile brings it
};
