#pragma once

#include "chests/TreasureData.h"

// The treasure event, as the server answered last: `OfPlayer<TreasureOffer>()`.
struct TreasureOffer {
  TreasureRootData treasureIAPData;
  bool iapTreasureIsActive = false;
  int gamesCountToShowIAPTreasure = 2;  // it is offered after that many matches
};
