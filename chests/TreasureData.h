#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"

// The treasure event. The short names are the server's; N, R, P, PID and LSL are of no use to the game.

struct TreasureValue {
  int C = 0;  // coins
  int G = 0;  // gems
  int E = 0;  // energy
  RECORD(C, G, E)
};

struct ActiveSlot {
  std::string R;
  TreasureValue V;  // what is in it
  int T = 0;        // 0: claimed with the free button
  bool L = true;    // locked
  int P = 0;
  std::string PID;
  RECORD(R, V, T, L, P, PID)
};

struct CurrentSet {
  int CST = 0;  // the set of gifts
  int CSL = 0;  // the slot in it that comes first now
  int LSL = 0;
  RECORD(CST, CSL, LSL)
};

struct TreasureData {
  std::string N;
  int64_t EET = 0;  // milliseconds until the event ends
  CurrentSet CS;
  std::vector<ActiveSlot> AS;  // in the order of the row
  RECORD(N, EET, CS, AS)
};

// Body of a claim: the slot that the player sees, as `CSL` told it. One that was taken meanwhile, perhaps on
// another phone, isn't taken for the next.
struct TreasureClaim {
  int slot = 0;
  std::string productId{}, purchaseToken{}, category{};  // of one that is paid for: these are free
  RECORD(slot, productId, purchaseToken, category)
};

struct TreasureRootData {
  TreasureData data;
  RECORD(data)
};
