#pragma once

#include "app/config/DailyRewardConfig.h"

struct LoginStreakData;

// What each day's first login brings: `OfPlayer<LoginCalendar>()`.
struct LoginCalendar {
  DailyRewardConfig dailyreward;
  bool DailyFreshLogin = false;    // this was the day's first login, with a reward to collect
  bool dailyRewardActive = false;  // one of its dice or chests is on the screen

  // Takes it over from a login; one that says nothing of it leaves it as it was.
  void SetDailyRewardData(const LoginStreakData& login);
  // Its dice, which can be played with for a time.
  void ShowDiceClaimReward();
};
