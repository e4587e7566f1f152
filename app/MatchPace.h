#pragma once

#include "app/config/StartConfig.h"

// The pace of matches, as the configuration has it for this server: `Of<MatchPace>()`.
struct MatchPace {
  TimerValues GamePlayTimerValues;
  void SetGamePlayTimers();
};
