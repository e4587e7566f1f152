#pragma once

#include "base/Record.h"

// Coins that the operator has given to a player, until they are collected.
struct FreeCoins {
  static constexpr const char* kept = "free coins";
  int coins = 0;
  RECORD(coins)
};
