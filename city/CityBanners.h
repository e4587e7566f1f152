#pragma once

#include "engine/core/Singleton.h"

// Tells with a banner how the player's city stands: a milestone is reached, the bank is full, nobody guards
// it.
class CityBanners : public WholeRun<CityBanners> {
 public:
  // At home, once nothing lies over it: the bank has no shield left.
  void WarnOfRaids();

 private:
  void OnStart() override;
  void FindNextMilestone();
  void LookForMilestone();
  void AwaitFullBank();
  void TellOfFullBank();
};
