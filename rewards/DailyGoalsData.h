#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"

enum class DailyGoalRewardType { Coin, bricks, Gems, Energy };

// What a goal asks for, by its number on the wire. All that has no place of its own belongs to matches.
enum class GoalType {
  Build = 1,
  Play,
  Win,
  Capture,
  WinAgainstThree,
  PlayWithFriends,
  Bank,
  Raid,
  Police,
  BuildMore,
  Video = 17,
  Spin,
  MoreVideos,
  MoreSpins = 22,
  Ship
};

struct GoalReward {
  int type = 0;  // a DailyGoalRewardType
  int value = 0;
  RECORD(type, value)
};

struct Goal {
  int id = 0;  // the server's own; requests name a goal by its place in the list
  std::string name;
  int target = 0;
  int type = 0;  // a GoalType
  int mode = 0;
  int gameType = 0;
  int players = 0;
  int targetAchieved = 0;
  int difficulty = 0;  // 0 easy, 1 medium, 2 hard
  int stars = 0;
  bool goalClaimed = false;
  GoalReward rewards;
  int videos = 0;  // that have swapped goals in its place today, on whichever phone
  RECORD(id, name, target, type, mode, gameType, players, targetAchieved, difficulty, stars, goalClaimed,
         rewards, videos)
};

struct CurrentGoals {
  int64_t createdAt = 0;
  int64_t remainingTime = 0;  // milliseconds until the next day's
  std::vector<Goal> goals;
  RECORD(createdAt, remainingTime, goals)
};

// The stars that fill the milestone chest.
struct GoalsMilestone {
  int targetPoints = 0;
  int achievedPoints = 0;
  int currentMilestone = 0;
  RECORD(targetPoints, achievedPoints, currentMilestone)
};

struct DailyGoals {
  GoalsMilestone goalsMilestone;
  CurrentGoals dailyGoals;
  std::vector<std::string> analytics;
  RECORD(goalsMilestone, dailyGoals, analytics)
};

// Answers "/user/current_goals" and "/user/update_goals".
struct DailyGoalsData {
  DailyGoals data;
  RECORD(data)
};

struct DailyGoalsMilestone {
  bool claimed = false;  // the chest was granted just now
  GoalReward rewards;
  RECORD(claimed, rewards)
};

struct ClaimRewardData {
  DailyGoalsMilestone dailyGoalsMilestone;
  DailyGoals dailyGoals;
  RECORD(dailyGoalsMilestone, dailyGoals)
};

// Answers "/user/claim_goal_rewards".
struct ClaimData {
  ClaimRewardData data;
  RECORD(data)
};

// Body of POST "/user/claim_goal_rewards"; all numbers as text.
struct CGoalData {
  std::string goalId;
  std::string claims;  // the server's id of the goal that the player saw there: sent twice, it pays once
  RECORD(goalId, claims)
};

// Body of POST "/user/update_goals"; all numbers as text.
struct CUpdateGoal {
  static constexpr int videos = 2;  // that swap goals in one place, before it costs gems

  std::string goalId;
  std::string level;
  std::string deductGems;  // none for a video
  std::string replaces;    // the server's id of the goal that the player saw there: sent twice, it swaps once
  RECORD(goalId, level, deductGems, replaces)
};
