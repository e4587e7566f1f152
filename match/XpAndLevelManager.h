#pragma once

// The player's level and experience as the server last told them, and what matches against the computer have
// brought since.
class XpAndLevelManager {
 public:
  int CurrentLevel() const;
  int NextLevel() const { return CurrentLevel() + 1; }
  int CurrentXpValues() const;
  int CurrentLevelXpMaxValue() const;
  // What the level after the current one takes.
  int NextLevelXpValue() const;

  static constexpr int xpOfflineKill = 2, xpOfflineHome = 4;
  static constexpr int xpOfflinePosition[] = {16, 8, 6, 2};  // by place
  int xpGain = 0;                                            // until the profile is asked for again
};
