/*
 * Holds the reward tables of the configuration as plain records: daily kill chests, two forms of
 * the spin wheel, business completion and daily goal chests. Larger records are built from smaller
 * ones, so that the newer wheel leads from its configuration to ranges of bank levels and from
 * there to segments. None of them computes anything; each just gives its fields to RECORD.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/Record.h"

struct KillTimer {
  bool enable = false;
  int64_t start = 0;
  int64_t end = 0;
  RECORD(enable, start, end)
};

struct DailyKillChestConfig {
  // The bounds start at -1, so one that was set to 0 can be told from one that nobody filled in.
  bool enable = false;
  int maxkills = 0;
  float minMul = -1;
  float maxMul = -1;
  int minGem = -1;
  int maxGem = -1;
  int minEnergy = -1;
  int maxEnergy = -1;
  KillTimer timer;
  RECORD(enable, maxkills, minMul, maxMul, minGem, maxGem, minEnergy, maxEnergy, timer)
};

struct SpinWheel {
  int coins = 0;
  int gems = 0;
  int bricks = 0;
  RECORD(coins, gems, bricks)
};

struct SpinWheelConfigData {
  int nextSpin = 0;
  std::vector<SpinWheel> spinWheel;
  RECORD(nextSpin, spinWheel)
};

// A range of bank levels, both ends included.
struct BLevel {
  int min = 0;
  int max = 0;
  RECORD(min, max)
};

// One segment of the wheel.
struct RValues {
  int coins = 0;
  int gems = 0;
  int bricks = 0;
  int energies = 0;
  RECORD(coins, gems, bricks, energies)
};

// Joins a range of bank levels to its wheel: with `blevel` 3 to 5, levels 3, 4 and 5 share these
// segments.
struct REWARD {
  BLevel blevel;
  std::vector<RValues> rvalues;
  RECORD(blevel, rvalues)
};
using IAPREWARD = REWARD;

struct SpinWheelConfigNew {
  int nextSpin = 0;
  int iapSpin = -1;  // not read, nor are the rewards for it
  std::vector<REWARD> REWARDS;
  std::vector<IAPREWARD> IAP_REWARDS;
  RECORD(nextSpin, iapSpin, REWARDS, IAP_REWARDS)
};

struct ComplitionRewards {
  int starCount = -1;
  int coins = -1;
  int gems = -1;
  int energy = -1;
  int bricks = 0;
  RECORD(starCount, coins, gems, energy, bricks)
};

struct BusinessComplitionConfig {
  std::vector<ComplitionRewards> complitionRewards;
  RECORD(complitionRewards)
};

enum class DailyGoalRewardChestType { Common, RARE, EPIC };

struct CDGMilestoneReward {
  DailyGoalRewardChestType type = DailyGoalRewardChestType::Common;  // not read
  // Plain numbers, whereas the field of the same name in CDGMilestone holds whole rewards.
  std::vector<int> starmilestone;
  int mincoin = 0;
  int maxcoin = 0;
  int mingems = 0;
  int maxgems = 0;
  int minenergy = 0;
  int maxenergy = 0;
  RECORD(type, starmilestone, mincoin, maxcoin, mingems, maxgems, minenergy, maxenergy)
};

struct CDGMilestone {
  int entry = 0;
  std::vector<CDGMilestoneReward> starmilestone;
  RECORD(entry, starmilestone)
};

struct DaliyGoalChestData {
  // No list at all stays distinct from a list without entries.
  std::optional<std::vector<CDGMilestone>> Milestone;
  RECORD(Milestone)
};
