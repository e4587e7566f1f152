#pragma once

#include "app/config/MatchConfig.h"

// What a gift costs somebody with a bank of that level, as the phone shows it and the server takes it: the
// last step that holds counts, and without one the plain price.
inline int GetGiftCostAsperLobby(const GiftData& gift, int bankLevel) {
  int cost = gift.cost;
  if (!gift.costByLevel) return cost;
  for (auto& step : *gift.costByLevel)
    if (bankLevel >= step.level.min && (step.level.max == -1 || bankLevel <= step.level.max))
      cost = step.cost;
  return cost;
}
