#pragma once

#include "app/OpenClaims.h"
#include "app/PreferenceKeys.h"

// A chest that was opened, or a video that was watched for one.
struct ChestClaim {
  static constexpr const char* preference = kOpenChestClaims;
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
using ChestClaims = OpenClaims<ChestClaim>;
