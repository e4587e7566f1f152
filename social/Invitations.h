#pragma once

#include "social/ReferAndEarnData.h"

// What the server answered last about invitations: `OfPlayer<Invitations>()`.
struct Invitations {
  ReferAndEarnMilestoneRoot referAndEarnMilestoneData;
  ReferNEReferalListRoot referNEReferalListData;  // what is still to be collected
  bool showReferEarnButton = false;
};
