#pragma once

#include <string>

#include "base/Record.h"

// The prompts that lead from the home screen to a feature; their texts and conditions stand in
// FeaturePopups.cpp.
enum class PromotionStates {
  None,
  BUILD_MORE,
  BANK_FULL,
  BANK_REPAIR,
  BANK_UPGRAGE,
  UNLEASH_REVENGE,
  RAID_AWAITS,
  SHIELD_ALERT,
  OUT_OF_BRICKS,
  OUT_OF_COINS_RAID,
  OUT_OF_COINS_BANK,
  OUT_OF_COINS_REWARDED_VIDEOS,
  NO_COINS_NO_WORRY
};
ENUM_NAMES(PromotionStates, None, BUILD_MORE, BANK_FULL, BANK_REPAIR, BANK_UPGRAGE, UNLEASH_REVENGE,
           RAID_AWAITS, SHIELD_ALERT, OUT_OF_BRICKS, OUT_OF_COINS_RAID, OUT_OF_COINS_BANK,
           OUT_OF_COINS_REWARDED_VIDEOS, NO_COINS_NO_WORRY)

// The popup that promotes a feature: `OfPlayer<Promotion>()`.
struct Promotion {
  bool isPromotionPopupShowOnceForSession = false;  // the queue shows one in a run of the game
  bool cityVisited = false;                         // since the last one
  bool isFromPromotionPopup = false;                // the player has just left it

  // What the player tapped first after it.
  void SendOnTapFollowUpEvent(const std::string& key);
};
