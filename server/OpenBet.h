#pragma once

#include "base/Record.h"

// What a player has paid for a table that is still open. A server that stops in between gives it back at its
// next start.
struct OpenBet {
  int64_t coins = 0;
  RECORD(coins)
};
