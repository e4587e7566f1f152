#pragma once

#include <vector>

#include "base/Record.h"

// The weighted dice of offline matches: for each situation of a seat, what its next roll is drawn from.

enum class ERollMode { High, Low, Six };

struct ChildProbability {
  int dv = 0;       // the face
  int percent = 0;  // of the times that its branch is drawn
  RECORD(dv, percent)
};

// One branch of a table; a table lists High, Low and Six in this order.
struct DiceFSMModel {
  ERollMode mode = ERollMode::High;
  int percent = 0;
  std::vector<ChildProbability> child;
  RECORD(mode, percent, child)
};

struct DiceFSMConfig {
  using Table = std::vector<DiceFSMModel>;
  // The first rolls, until a six brings a token out.
  Table launchRoll1, launchRoll2, launchRoll3;
  // The ordinary game.
  Table arena;
  // After four, five, six and more rolls without a six.
  Table forced6RollOne, forced6RollTwo, forced6RollThree, forced6RollFour;
  // While several values are held.
  Table accumulated;
  // Power-ups.
  Table accumulatedBooHigh, booHigh, booLow, booOdd, accumulatedBooEven, booEven;
  // All four tokens before their home.
  Table nearWin;
  // After killing, and after being killed.
  Table oppoKill, accumulatedOppKill, selfKill;
  RECORD(launchRoll1, launchRoll2, launchRoll3, arena, forced6RollOne, forced6RollTwo, forced6RollThree,
         forced6RollFour, accumulated, accumulatedBooHigh, booHigh, booLow, booOdd, accumulatedBooEven,
         booEven, nearWin, oppoKill, accumulatedOppKill, selfKill)
};
