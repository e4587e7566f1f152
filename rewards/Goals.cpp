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

float Goals::PartOfChest() const {
  auto& stars = GoalsData.data.goalsMilestone;
  return stars.targetPoints > 0 ? std::min(1.f, float(stars.achievedPoints) / float(stars.targetPoints)) : 0;
}

// A claim that fills a chest opens it, and begins the next one. Only the last chest of the day stays full.
bool Goals::AreChestsOpened() const {
  return PartOfChest() == 1 && !DailyGoalMilestoneData.claimed;
}

const char* Goals::NextChest() const {
  constexpr const char* looks[] = {"calm", "violet", "gift"};
  return looks[std::clamp(GoalsData.data.goalsMilestone.currentMilestone, 0, int(std::size(looks)) - 1)];
}
