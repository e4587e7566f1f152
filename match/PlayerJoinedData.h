#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "match/rules/GameTypes.h"
#include "net/EquippedItem.h"

// What a seat may still take back.
struct UndoDice {
  int count = 0;
  int undoRemaining = 0;
  int gemsRequired = 0;
  bool boosted = false;
  bool desiredOutput = false;
  int undoTime = 2;  // seconds that the offer stays open
  RECORD(count, undoRemaining, gemsRequired, boosted, desiredOutput, undoTime)
};

struct levelUpReward {
  int type = 0;  // a GACHA::CurrencyType
  int value = 0;
  bool discard = false;  // energy beyond the player's limit, which the server dropped
  RECORD(type, value, discard)
};

// One seat of a match as the server describes it: the element of every list of players.
struct PlayerJoinedData {
  std::string name;
  std::string facebookId;
  std::string _userId;
  EPlayerState status = EPlayerState::NONE;
  int64_t coins = 0;
  int gems = 0;
  int badges = 0;
  int level = 0;
  bool levelUp = false;
  int totalMatch = 0;
  int won2p = 0;
  int won4p = 0;
  int winStreak = 0;
  int image = 0;
  std::string pImg = "2";
  int country = 0;
  int t_kills = 0;  // in all matches
  int kills = 0;    // in this one
  EColor color = EColor::RED;
  bool isBot = false;
  EAIMode aiMode = EAIMode::NONE;
  int died = 0;
  int winIndex = -1;  // the place from 0; below it the seat still plays
  int bricks = 0;
  int wonBricks = 0;
  int wonEnergies = 0;
  int wonShield = 0;
  int wonSBricks = 0;  // for a shield that found no room at the bank
  std::string currentDP;
  std::string previousDP;
  UndoDice undoDice;
  std::string botType = "NA";
  std::string botMovementType = "NA";
  std::vector<int> tokenInitialPosition;
  std::optional<::levelUpReward> levelUpReward;
  std::vector<std::string> lastTenGameResult;
  std::string diceValType;
  std::optional<EquippedItem> equippedItem;
  RECORD(name, facebookId, _userId, status, coins, gems, badges, level, levelUp, totalMatch, won2p, won4p,
         winStreak, image, pImg, country, t_kills, kills, color, isBot, aiMode, died, winIndex, bricks,
         wonBricks, wonEnergies, wonShield, wonSBricks, currentDP, previousDP, undoDice, botType,
         botMovementType, tokenInitialPosition, levelUpReward, lastTenGameResult, diceValType, equippedItem)

  // Without any the plain ones.
  EquippedItem Equipped() const { return equippedItem.value_or(EquippedItem()); }
};
