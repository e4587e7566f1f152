#pragma once

#include "app/config/MatchConfig.h"

// What a gift or an emoji costs somebody with a bank of that level, as the phone shows it and the server
// takes it: the last step that holds counts, and without steps the plain price.
inline int CostAtBankLevel(const GiftData& item, int bankLevel, int withoutMatch) {
  if (!item.costByLevel) return item.cost;
  int cost = withoutMatch;
  for (auto& step : *item.costByLevel)
    if (bankLevel >= step.level.min && (step.level.max == -1 || bankLevel <= step.level.max))
      cost = step.cost;
  return cost;
}

inline int GetGiftCostAsperLobby(const GiftData& gift, int bankLevel) {
  return CostAtBankLevel(gift, bankLevel, gift.cost);
}

// Beyond all steps an emoji is free.
inline int GetEmojiCostAsperLobby(const GiftData& emoji, int bankLevel) {
  return CostAtBankLevel(emoji, bankLevel, 0);
}
