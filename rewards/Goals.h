#pragma once

#include "rewards/DailyGoalsData.h"

// The day's goals, as the server answered last: `OfPlayer<Goals>()`.
struct Goals {
  DailyGoalsData GoalsData;
  DailyGoalsMilestone DailyGoalMilestoneData;
  bool activateGoalPanel = false;  // opens the goals on the map once they have come
  bool refreshGoals = false;       // after a failure, with the next connection

  // Whether one that is reached still holds a reward of that kind.
  bool DailyGoalRewrdAvailable(DailyGoalRewardType type) const;
};
