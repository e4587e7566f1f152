#pragma once

#include <string>

// Energy that the game gives now and then to whoever runs short of it: `OfPlayer<FreeEnergy>()`.
struct FreeEnergy {
  std::string actionToDO;  // what the player wants to do with it: "gotocity", "raid", "collect"
  bool comeFromInsufficintPopup = false;
  bool showFreeEnergyButton = false;      // there is some
  bool FreeEnergyRewardsSuccess = false;  // it was granted; the next profile brings it

  // Whoever was sent here for want of it gets it where they need it.
  bool IsOffered() const { return comeFromInsufficintPopup && showFreeEnergyButton; }
  void Forget() { comeFromInsufficintPopup = showFreeEnergyButton = false; }
};
