#pragma once

#include "city/StructureController.h"

// The bank on the map: its plot until the player builds it, then a house that grows with its city and tells
// whether it is full or damaged.
class BankController : public StructureController {
 public:
  void Init();
  void OnClickStructure() override;

 private:
  void ShowBank();
};
