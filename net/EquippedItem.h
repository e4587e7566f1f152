#pragma once

#include <string>

#include "base/Record.h"

// The level of the equipped dice and what it adds.
struct DiceItemConfig {
  std::string diceLevel = "0";
  std::string coinBoost = "0";
  std::string xpBoost = "0";
  std::string raidBoost = "0";
  int xpBar = 0;
  int raidBar = 0;
  int coinsBar = 0;
  RECORD(diceLevel, coinBoost, xpBoost, raidBoost, xpBar, raidBar, coinsBar)
};

// The items that a player wears; -1 for none, which looks as plain as 0.
struct EquippedItem {
  int diceId = -1;
  int tokensId = -1;
  int frameId = -1;
  int themeId = -1;
  int avatarId = -1;
  DiceItemConfig diceItemConfig;
  RECORD(diceId, tokensId, frameId, themeId, avatarId, diceItemConfig)
};
