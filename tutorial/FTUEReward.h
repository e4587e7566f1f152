#pragma once

#include <optional>
#include <string>
#include <vector>

#include "account/LoginRecords.h"
#include "base/Record.h"

// The reward type for a practice match that was won: bricks, once an account.
constexpr const char* kPracticeReward = "practice";

// Body of POST "/user/update_new_ftue_level/": how far the tutorial has come.
struct CFtueData {
  std::string level;       // an eFTUEState, in decimal
  std::string rewardFlag;  // "true" asks for the tutorial's reward
  int extraBricks = 0;
  std::string rewardType;  // "bricks", "coins", kPracticeReward or empty
  RECORD(level, rewardFlag, extraBricks, rewardType)
};

// The day's login reward, when the tutorial has just made it due.
struct cdaliybonusdata {
  int bonusStreak = -1;
  int ftueLevel = 0;
  std::vector<LoginReward> loginReward;
  std::optional<FbLoginReward> fbLoginReward;
  RECORD(bonusStreak, ftueLevel, loginReward, fbLoginReward)
};

struct FTUERewardData {
  int ftueLevel = 0;  // what the server holds now
  int bricks = 0;
  int rewardBricks = 0;
  std::optional<cdaliybonusdata> loginReward;
  RECORD(ftueLevel, bricks, rewardBricks, loginReward)
};

// Answers it.
struct FTUEReward {
  FTUERewardData data;
  RECORD(data)
};
