#pragma once

#include <cstdint>

#include "base/Record.h"

// A player's treasure event, which an operator begins.
struct Treasure {
  int events = 0;     // that this player has had
  int64_t begun = 0;  // 0: there is none
  int claimed = 0;
  int64_t bet = 0;  // in which it pays, fixed when the player first sees it
  RECORD(events, begun, claimed, bet)
  static constexpr const char* kept = "treasure";
};
