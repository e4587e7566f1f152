#pragma once

#include "chests/TreasureData.h"
#include "rewards/SinceTold.h"

// The treasure event, as the server answered last: `OfPlayer<TreasureOffer>()`.
struct TreasureOffer {
  TreasureRootData treasureIAPData;
  SinceTold sinceTold;
  bool iapTreasureIsActive = false;
  int gamesCountToShowIAPTreasure = 2;  // it is offered after that many matches
};
