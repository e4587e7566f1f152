#include "rewards/Goals.h"

#include <algorithm>

bool Goals::DailyGoalRewrdAvailable(DailyGoalRewardType type) const {
  return std::ranges::any_of(GoalsData.data.dailyGoals.goals, [&](auto& goal) {
    return goal.targetAchieved >= goal.target && !goal.goalClaimed && goal.rewards.type == int(type);
  });
}
