#pragma once

#include "app/SinceTold.h"
#include "net/Purse.h"
#include "rewards/DailyGoalsData.h"

// The day's goals, as the server answered last: `OfPlayer<Goals>()`.
struct Goals {
  DailyGoalsData GoalsData;
  DailyGoalsMilestone DailyGoalMilestoneData;  // a chest that is still to be shown
  bool activateGoalPanel = false;              // opens the goals on the map once they have come
  int asked = 0;                               // requests under way; each answer brings the whole list
  SinceTold sinceTold;

  bool AreKnown() const { return sinceTold.HasBegun(); }
  // Seconds until the next day's.
  int64_t Left() const { return sinceTold.SecondsLeft(GoalsData.data.dailyGoals.remainingTime); }

  // Whether one that is reached still holds a reward of that kind.
  bool DailyGoalRewrdAvailable(DailyGoalRewardType type) const;
  int CompletedDailyGoals() const;
  const char* NextChest() const;  // its look
  float PartOfChest() const;      // that the stars fill
  bool AreChestsOpened() const;   // all of today's
};

inline bool IsReached(const Goal& goal) {
  return goal.targetAchieved >= goal.target;
}
inline Money MoneyOf(const GoalReward& reward) {
  auto currency = CurrencyFromNumber(reward.type);
  return currency ? Money::Of(*currency, reward.value) : Money();
}

// What a goal has brought. The purse holds it until it has flown.
struct ClaimedGoal {
  int place = 0;
  Goal goal;
  std::string held;
  bool isEnergyDiscarded = false;
};
