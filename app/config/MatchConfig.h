#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "app/ChatPayloads.h"
#include "base/Record.h"

struct QuickChatConfig {
  std::vector<std::string> strMsg;
  std::vector<std::string> strResultMsg2P;
  std::vector<std::string> strResultMsg4P;
  std::vector<std::string> strRematchMsg;
  RECORD(strMsg, strResultMsg2P, strResultMsg4P, strRematchMsg)
};

// The dice power-ups. `gems` is the price of each use in turn.
struct ForcedDiceConfig {
  bool enable = false;
  int maxcount = 0;
  std::vector<int> gems;
  RECORD(enable, maxcount, gems)

  // Of a match's next use, after that many; none when it has no other.
  std::optional<int> PriceAfter(int uses) const {
    if (!enable || uses < 0 || uses >= maxcount || gems.empty()) return std::nullopt;
    return gems[std::min(size_t(uses), gems.size() - 1)];
  }
};

struct UndoDiceConfig {
  bool enable = false;
  int undoTime = 0;  // seconds
  int maxcount = 0;
  std::vector<int> gems;
  RECORD(enable, undoTime, maxcount, gems)
};

struct GiftLevel {
  int min = 0;
  int max = 0;
  RECORD(min, max)
};

struct CostByLevel {
  GiftLevel level;
  int cost = 0;
  RECORD(level, cost)
};

// What a gift or an emoji costs.
struct GiftData {
  int id = 0;
  std::string currencyType;  // "coins" or "gems"
  int cost = 0;
  std::optional<std::vector<CostByLevel>> costByLevel;
  RECORD(id, currencyType, cost, costByLevel)
};

struct EmojisData {
  int id = 0;
  std::string title;
  int active = 0;
  RECORD(id, title, active)
};

struct Pack {
  int packId = 0;
  std::string name;
  std::vector<EmojisData> emojis;
  int amount = 0;
  int active = 0;
  int currencyType = 0;
  RECORD(packId, name, emojis, amount, active, currencyType)
};

struct FreeEmojis {
  int id = 0;
  int active = 0;
  int amount = 0;
  std::string title;
  int currencyType = 0;
  RECORD(id, active, amount, title, currencyType)
};

// Which emojis there are, by their number; those in packs are locked. Nothing else of it is read: what they
// cost stands in `emojiconfigpack`.
struct EmojiPackConfig {
  std::optional<std::vector<Pack>> packs;
  std::optional<std::vector<FreeEmojis>> freeEmojis;
  RECORD(packs, freeEmojis)
};

// What computer seats say. Every probability is a percentage.
struct BotInteractionMessage {
  EChatMsgType type = EChatMsgType::NONE;
  int index = 0;
  int probability = 0;
  RECORD(type, index, probability)
};

struct BotInteractionMessageBundle {
  std::vector<BotInteractionMessage> messages;
  int probability = 0;
  RECORD(messages, probability)
};

struct BotInteractionChance {
  int chanceIn2P = 100;
  int chanceIn4PFor1Bot = 100;
  std::vector<int> chanceIn4PFor2Bots = {100, 30};
  std::vector<int> chanceIn4PFor3Bots = {100, 25, 10};
  RECORD(chanceIn2P, chanceIn4PFor1Bot, chanceIn4PFor2Bots, chanceIn4PFor3Bots)
};

struct BotInteractionData {
  float minDelay = 1;  // seconds
  float maxDelay = 3;
  BotInteractionChance botInteractionChance;
  std::vector<BotInteractionMessageBundle> allMessageBundles = DefaultBundles();
  RECORD(minDelay, maxDelay, botInteractionChance, allMessageBundles)

  // One bundle for each occasion of a match.
  static std::vector<BotInteractionMessageBundle> DefaultBundles() {
    using enum EChatMsgType;
    return {
        {{{QUICK, 1, 20}, {GIFT, 3, 20}, {EMOJI, 3, 20}, {QUICK, 0, 20}, {QUICK, 8, 20}}, 30},
        {{{EMOJI, 6, 20}, {EMOJI, 0, 20}, {QUICK, 4, 20}, {QUICK, 6, 20}, {QUICK, 8, 20}}, 10},
        {{{EMOJI, 6, 20}, {EMOJI, 0, 20}, {QUICK, 4, 20}, {QUICK, 6, 20}, {QUICK, 8, 20}}, 20},
        {{{EMOJI, 6, 20}, {EMOJI, 0, 20}, {QUICK, 4, 20}, {QUICK, 6, 20}, {QUICK, 8, 20}}, 80},
        {{{QUICK, 3, 20}, {EMOJI, 6, 20}, {EMOJI, 0, 20}, {GIFT, 0, 20}, {QUICK, 8, 20}}, 0},
        {{{GIFT, 4, 20}, {EMOJI, 5, 20}, {GIFT, 6, 20}, {EMOJI, 1, 20}, {QUICK, 11, 20}}, 30},
        {{{EMOJI, 5, 23}, {EMOJI, 2, 23}, {EMOJI, 1, 23}, {EMOJI, 7, 23}, {QUICK, 5, 8}}, 50},
    };
  }
};
