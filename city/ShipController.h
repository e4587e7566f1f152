#pragma once

#include "city/StructureController.h"

// The pirate ship: a wreck until it is repaired, then the way to raids.
class ShipController : public StructureController {
 public:
  void Init();
  // It has just been repaired.
  Routine ClearGround();
  void OnClickStructure() override;
};
