#pragma once

#include <optional>

#include "net/LoginRecords.h"
#include "net/Purse.h"

// What each day's first login brings: `OfPlayer<LoginCalendar>()`.
struct LoginCalendar {
  static constexpr const char* held = "daily login";  // by the purse, until it is collected

  std::vector<LoginReward> days;
  std::optional<LoginReward> currentLoginReward;  // today's, as long as none was missed
  bool DailyFreshLogin = false;                   // this was the day's first login, with a reward to collect
  bool dailyRewardActive = false;                 // one of its dice or chests is on the screen

  // Takes it over from a login; one that says nothing of it leaves it as it was.
  void SetDailyRewardData(const LoginStreakData& login);
  // Its dice, which can be played with for a time.
  void ShowDiceClaimReward();
};

// What the server has really booked: energy that it dropped isn't among it.
Money AmountOf(const LoginReward& day);
