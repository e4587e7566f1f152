#pragma once

#include <string>
#include <vector>

#include "app/SinceTold.h"
#include "engine/core/Operation.h"
#include "rewards/SpinRecords.h"

struct CRestErrorResponse;

// The wheel as the server allows it. What it stops at is decided there, and is the player's from then on.
struct SpinWheelManager {
  // The turn that the player has now, and milliseconds until the next free one.
  static TypeOfSpins Offered();
  static int64_t UntilFreeSpin();
  static int VideosLeft();
  // A video was watched; its turn waits for the connection, and for the next start.
  static void EarnSpin();
  static bool HasEarnedSpin();
  // What can be won with the player's bank, the first prize at the top of the wheel.
  static const std::vector<RValues>& CurrentRewards();

  // The purse holds what is won under this name until it flies.
  static constexpr const char* kHeld = "spin";
  static void CountVideo();  // one that begins
  static void SpinWheelClick(TypeOfSpins kind, HandlerOf<const SpinData&> won,
                             HandlerOf<const CRestErrorResponse&> failed);
};

// The countdown to the next free turn, which each profile and each turn tells: `OfPlayer<FreeSpin>()`.
struct FreeSpin {
  SinceTold sinceTold;
};
