#pragma once

#include <span>

#include "base/Record.h"

// The prompts that lead from the home screen to a feature.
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

// Where a button of a prompt leads. False when it can't now, and the player knows why.
struct FeatureWay {
  const char *label = nullptr, *icon = nullptr;
  bool (*go)() = nullptr;
  const char* tap = "tap";  // for the analytics
  bool isFollowed = true;   // they hear, too, what the player does there first
};

// What wants attention, and what the player can do about it.
struct FeaturePrompt {
  PromotionStates state;
  const char *art, *header, *content;
  FeatureWay first, second;
  bool (*isWanted)();
  enum { AtOnce, AtItsMoment, AsksServer } when = AtOnce;

  bool IsDue() const;
  void Rest() const;  // for a day
};

// The first one that is due opens.
std::span<const FeaturePrompt> FeaturePrompts();
