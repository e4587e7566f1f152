#pragma once

#include <vector>

#include "base/Record.h"

struct DailyReward {
  int Coins = 0;
  int Gems = 0;
  int Bricks = 0;
  int Energy = 0;
  int Chest = 1;  // not read: the server's prices say which days bring one
  RECORD(Coins, Gems, Bricks, Energy, Chest)
};

struct DailyRewardConfig {
  bool ShowChest = true;
  bool Discard = false;  // not read
  int Day = 0;           // not read
  std::vector<DailyReward> Reward;
  RECORD(ShowChest, Discard, Day, Reward)
};
