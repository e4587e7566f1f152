#pragma once

#include <string>
#include <vector>

#include "base/Record.h"

// What the player has earned or opened, but the server may not have booked yet, or its answer got lost.
struct ChestClaim {
  enum class What {
    Opened,       // a chest: its reveal is still to come
    Unlock,       // a video: the chest hatches beside another one
    Time,         // a video: the chest hatches faster
    MysteryCard,  // a video: the card is turned over
  };
  What what = What::Opened;
  std::string chestId;
  int watched = 0;     // videos that the chest had before: the server counts each once
  std::string userId;  // whose it is
  RECORD(what, chestId, watched, userId)
};

// They outlive a restart, and wait for their player when somebody else takes the phone.
namespace ChestClaims {
void Keep(ChestClaim claim);
void Forget(const ChestClaim& claim);
std::vector<ChestClaim> OfThisPlayer();
}  // namespace ChestClaims
