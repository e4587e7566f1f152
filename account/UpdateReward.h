#pragma once

#include "base/Record.h"

// Body of POST "/user/claim_app_update_rewards". What is granted is the server's to say.
struct CAppUpdateReward {
  int gems = 0;
  int coins = 0;
  int bricks = 0;
  int energies = 0;
  RECORD(gems, coins, bricks, energies)
};
struct CUpdateGems {
  CAppUpdateReward reward;
  RECORD(reward)
};

struct updateRewardData {
  int gems = 0;
  RECORD(gems)
};
// Stands under "data" in the answer.
struct AppUpdateRewardData {
  updateRewardData reward;
  RECORD(reward)
};
