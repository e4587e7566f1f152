#pragma once

#include "social/ReferAndEarnData.h"

// What the server answered last about invitations: `OfPlayer<Invitations>()`.
struct Invitations {
  ReferAndEarnMilestoneRoot referAndEarnMilestoneData;
  ReferNEReferalListRoot referNEReferalListData;
  int referRewardId = 0;  // the invitation in that list whose reward is collected next
  bool showReferEarnButton = false;
};
