#pragma once

#include "app/SinceTold.h"
#include "chests/TreasureData.h"
#include "net/Purse.h"

// What was claimed there, until it has landed: the purse knows it by this name.
inline constexpr const char* kTreasureHeld = "treasure";

inline Money MoneyOf(const TreasureValue& gift) {
  return {.coins = gift.C, .gems = gift.G, .energies = gift.E};
}

// The treasure event, as the server answered last: `OfPlayer<TreasureOffer>()`.
struct TreasureOffer {
  TreasureRootData treasureIAPData;
  SinceTold sinceTold;
  bool iapTreasureIsActive = false;
  bool ShowIAPTreasurePopup = true;     // it opens by itself once in a run
  int gamesCountToShowIAPTreasure = 2;  // and after that many matches

  int64_t Left() const { return iapTreasureIsActive ? sinceTold.Left(treasureIAPData.data.EET) : 0; }
};
