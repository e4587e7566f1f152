#pragma once

#include <string>

#include "net/Purse.h"
#include "social/ReferAndEarnData.h"

// What an invitation brings, as it is shown. It is of one kind: the first of which there is something.
struct ReferredReward {
  explicit ReferredReward(const ReferReward& reward);
  std::string art, title;  // the title as ConfiguredWords takes it
  int amount = 0;          // of money
  Money money;             // none for a picture or a frame
};
