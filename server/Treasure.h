#pragma once

#include <cstdint>
#include <vector>

#include "base/Record.h"

// A player's treasure event. It comes by itself now and then, and when an operator orders one.
struct Treasure {
  int events = 0;     // that this player has had; 0: there is none
  int64_t begun = 0;  // when the player first saw the last one
  int64_t bet = 0;    // in which it pays, that of then
  int claimed = 0;
  std::vector<int64_t> later;  // when it began, if the clock hasn't reached that yet
  RECORD(events, begun, bet, claimed, later)
  static constexpr const char* kept = "treasure";
};
