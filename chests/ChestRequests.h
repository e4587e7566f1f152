#pragma once

#include "app/Singleton.h"

// What chests and the treasure event ask of the server. The answers lie in `OfPlayer<TreasureOffer>()`.
class ChestRequests : public WholeRun<ChestRequests> {
 public:
  void GetTreasureIAPData();
};
