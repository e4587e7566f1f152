#pragma once

#include <string>

#include "base/Record.h"

enum class Notification_Type {
  None,
  DAILY_GOAL,
  DAILY_GOAL_PROGRESS,
  KILL_CHEST,
  KILL_CHEST_PROGRESS,
  XP_LEVEL_UP,
  StarMilestone,
  Shield,
  Bank
};
ENUM_NAMES(Notification_Type, None, DAILY_GOAL, DAILY_GOAL_PROGRESS, KILL_CHEST, KILL_CHEST_PROGRESS,
           XP_LEVEL_UP, StarMilestone, Shield, Bank)

struct NotificationData {
  std::string name;  // of a daily goal
  int target = 0, targetAchieved = 0;
  int level = 0;                // the new one
  int dailyGoalDifficulty = 0;  // 0 easy, 1 medium, 2 hard
  RECORD(name, target, targetAchieved, level, dailyGoalDifficulty)
};

// What the server pushes with ESocketCallType::Notifications.
struct InGameNotificationData {
  std::string notificationType;  // the name of a Notification_Type
  NotificationData data;
  RECORD(notificationType, data)
};
