#include "rewards/Goals.h"

#include <algorithm>

bool Goals::DailyGoalRewrdAvailable(DailyGoalRewardType type) const {
  return std::ranges::any_of(GoalsData.data.dailyGoals.goals, [&](auto& goal) {
    return IsReached(goal) && !goal.goalClaimed && goal.rewards.type == int(type);
  });
}

int Goals::CompletedDailyGoals() const {
  return int(std::ranges::count_if(GoalsData.data.dailyGoals.goals,
                                   [](auto& goal) { return IsReached(goal) && !goal.goalClaimed; }));
}
