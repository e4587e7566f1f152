#pragma once

#include <optional>

#include "account/LoginRecords.h"
#include "net/Purse.h"

// What each day's first login brings: `OfPlayer<LoginCalendar>()`.
struct LoginCalendar {
  static constexpr const char* held = "daily login";  // by the purse, until it is collected

  std::vector<LoginReward> days;
  std::optional<LoginReward> currentLoginReward;  // today's, as long as none was missed
  bool DailyFreshLogin = false;                   // today's is still to be collected
  int collected = 0;                              // the day that was collected last
  bool isUntold = false;                          // the server hasn't heard of that yet
  bool isMissed = false;                          // the server was asked for today's in vain

  // Takes it over from a login; one that says nothing of it leaves it as it was.
  void SetDailyRewardData(const LoginStreakData& login);
  // Whether a day has begun of which the server hasn't told yet. True once.
  bool IsNewDay();

 private:
  std::string toldOn;  // the server's date
};

// What the server has really booked, with what is in its chest: energy that it dropped isn't among it.
Money AmountOf(const LoginReward& day);
