#pragma once

#include <string>

#include "app/Singleton.h"

// Tells the server how far the tutorials have come.
class FTUEManager : public WholeRun<FTUEManager> {
 public:
  // It may answer with the day's login reward, which newcomers don't get before. `rewardFlag` asks for the
  // tutorial's own reward, in "bricks" or "coins".
  void UpdateFtueLevel(bool rewardFlag = false, int extraBricks = 0, const std::string& rewardType = {});
};
