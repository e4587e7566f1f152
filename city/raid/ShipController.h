#pragma once

#include "city/StructureController.h"

// The pirate ship: a wreck until it is repaired, then the way to raids.
class ShipController : public StructureController {
 public:
  void Init();
  // It has just been repaired.
  Routine ClearGround();
  // In the tutorials it sails in before the player learns what it is for.
  bool IsExpected() const;
  Routine PlayUnlockShipAnimation();
  void OnClickStructure() override;

 private:
  void OnDestroy() override;
  void PlaySea();
  bool hasComeIn = false;
};
