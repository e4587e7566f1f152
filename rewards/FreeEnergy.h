#pragma once

#include <string>

// Energy that the game gives now and then to whoever runs short of it: `OfPlayer<FreeEnergy>()`.
struct FreeEnergy {
  std::string actionToDO;  // where the player wants to go with it: "gotocity"
  bool comeFromInsufficintPopup = false;
  bool showFreeEnergyButton = false;      // there is some
  bool FreeEnergyRewardsSuccess = false;  // it was granted; the next profile brings it
};
