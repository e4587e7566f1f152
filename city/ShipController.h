#pragma once

#include "city/StructureController.h"

// The pirate ship: a wreck until it is repaired, then the way to raids.
class ShipController : public StructureController {
 public:
  void Init();
  // It has just been repaired.
  Routine ClearGround();
  // It sails in, and the player is shown that it can be tapped: a step of the tutorial.
  Routine PlayUnlockShipAnimation();
  void OnClickStructure() override;

 private:
  void OnDestroy() override;
  void PlaySea();
  bool shipClicked = false;
};
