#pragma once

#include <optional>

#include "account/LoginRecords.h"
#include "net/Purse.h"

// What each day's first login brings: `OfPlayer<LoginCalendar>()`.
struct LoginCalendar {
  static constexpr const char* held = "daily login";  // the purse holds today's under this name

  std::vector<LoginReward> days;
  std::optional<LoginReward> currentLoginReward;  // today's, as long as none was missed
  bool DailyFreshLogin = false;                   // today's is still to be collected
  int collected = 0;                              // the day that was collected last
  bool isUntold = false;                          // the server hasn't heard of that yet
  bool isMissed = false;                          // the server was asked for today's in vain

  // Takes the calendar out of a login's answer; an answer without one changes nothing.
  void SetDailyRewardData(const LoginStreakData& login);
  // Whether a new day has begun since the last login or call, so that the server has another reward.
  bool IsNewDay();

 private:
  std::string toldOn;  // the server's date
};

// What the server has booked for that day, its chest included. Energy that it dropped doesn't count.
Money AmountOf(const LoginReward& day);
