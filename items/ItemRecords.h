#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/ChestRewards.h"

// The items that a player can wear: dice, tokens, frames, boards and pictures.

enum class EuipmentItemStatus { FREE, LOCKED, UNLOCKED, PURCHASED };
enum class UpgradeCurrencyType { COINS, BRICKS, GEMS, ENERGY, VIDEO };
ENUM_NAMES(UpgradeCurrencyType, COINS, BRICKS, GEMS, ENERGY, VIDEO)

struct UpgradeCard {
  UpgradeCurrencyType currencyType = UpgradeCurrencyType::COINS;
  int amount = -1;
  RECORD(currencyType, amount)
};

// A level of an item, with what it takes to reach it.
struct EquipmentUpgrade {
  int level = 0;
  int cardRequired = 0;
  int coinBoost = 0, xpBoost = 0, raidBoost = 0;  // per cents
  int xpBar = 0, raidBar = 0, coinsBar = 0;       // how they show, of 12
  UpgradeCard upgradeCurrency;
  bool trajectory = false;
  RECORD(level, cardRequired, coinBoost, xpBoost, raidBoost, xpBar, raidBar, coinsBar, upgradeCurrency,
         trajectory)
};

struct EquipmentItemData {
  int amount = -1;     // the price, or the videos that are left
  int maxAmount = -1;  // the videos that it takes
  std::string title;
  int64_t exp = 0;  // milliseconds until it is gone; 0: it stays
  std::string info;
  int id = 0;  // also its place in the list of its kind
  int active = 0;
  CardTier card = CardTier::Standard;
  int lobbyId = 0;  // the place of the lobby from which on its cards are won; below 0 for none
  int cardRequired = 0;
  int isVfx = 0;
  int count = 0;  // cards collected, or videos watched
  int level = 0;
  UpgradeCurrencyType currencyType = UpgradeCurrencyType::COINS;
  EuipmentItemStatus state = EuipmentItemStatus::LOCKED;
  std::vector<EquipmentUpgrade> upgrades;
  RECORD(amount, maxAmount, title, exp, info, id, active, card, lobbyId, cardRequired, isVfx, count, level,
         currencyType, state, upgrades)

  // Out of chests; others are bought, or earned by videos.
  bool ComesInCards() const { return cardRequired > 0 || !upgrades.empty(); }
  bool IsMaxedOut() const { return !upgrades.empty() && level >= int(upgrades.size()) - 1; }
  // The step of a level; the last one beyond it, null without steps.
  const EquipmentUpgrade* GetUpgrade(int of) const {
    return upgrades.empty() ? nullptr : &upgrades[size_t(std::clamp(of, 0, int(upgrades.size()) - 1))];
  }
  const EquipmentUpgrade* GetCurrentUpgrade() const { return GetUpgrade(level); }
  const EquipmentUpgrade* GetNextUpgrade() const { return GetUpgrade(level + 1); }
  // For what comes next: to have it, to keep what is lent, or for its next level. 0 when nothing comes.
  int CardsForNext() const {
    if (state == EuipmentItemStatus::LOCKED || exp > 0) return cardRequired;
    return upgrades.empty() || IsMaxedOut() ? 0 : GetNextUpgrade()->cardRequired;
  }
  // The name of its tier in the art kit and the texts: "icons/card-rare", "card.rare".
  std::string Rarity() const {
    constexpr const char* names[] = {"standard", "rare", "epic"};
    return names[int(card)];
  }
};

struct InventoryItems {
  int id = 0;
  std::string name;
  std::vector<EquipmentItemData> items;
  RECORD(id, name, items)
};

// Answers GET "/user/inventory/json", in groups, and GET "/user/inventory", in lists.
struct EquipmentData {
  int version = 0;
  std::vector<EquipmentItemData> frames, dices, tokens, themes, avatars, emojis;
  InventoryItems FRAMES, DICES, TOKENS, THEMES, AVATARS, EMOJIS;
  RECORD(version, frames, dices, tokens, themes, avatars, emojis, FRAMES, DICES, TOKENS, THEMES, AVATARS,
         EMOJIS)

  // The list of a kind.
  const std::vector<EquipmentItemData>& GetEquipmentData(EquipmentItemType kind) const {
    const std::vector<EquipmentItemData>* lists[] = {&dices, &frames, &tokens, &themes, &avatars, &emojis};
    return *lists[int(kind)];
  }
  std::vector<EquipmentItemData>& GetEquipmentData(EquipmentItemType kind) {
    return const_cast<std::vector<EquipmentItemData>&>(std::as_const(*this).GetEquipmentData(kind));
  }
  // Null for one that isn't there.
  const EquipmentItemData* Find(EquipmentItemType kind, int id) const {
    auto& all = GetEquipmentData(kind);
    auto found = std::ranges::find(all, id, &EquipmentItemData::id);
    return found == all.end() ? nullptr : &*found;
  }
  // The catalogue comes in groups, but all else reads the lists.
  void TakeGroups() {
    for (auto [list, group] : {std::pair(&dices, &DICES),
                               {&frames, &FRAMES},
                               {&tokens, &TOKENS},
                               {&themes, &THEMES},
                               {&avatars, &AVATARS},
                               {&emojis, &EMOJIS}})
      *list = std::move(group->items);
  }
};

// Body of a video and of an upgrade: what the player saw when they tapped. What has been done since, on
// another phone or with its answer lost, isn't done again.
struct SeenItem {
  int count = -1;  // videos watched
  int level = -1;
  RECORD(count, level)
};

// Answers a purchase, a video and an upgrade.
struct ChangedItem {
  struct Item {
    int level = 0, count = 0, id = 0, state = 0, amount = -1;
    RECORD(level, count, id, state, amount)
  };
  struct Balances {
    std::optional<int64_t> coins, bricks, gems;  // those that it tells
    RECORD(coins, bricks, gems)
  };
  EquipmentItemType type = EquipmentItemType::DICE;
  Item item;
  Balances currency;
  RECORD(type, item, currency)
};

// Answers the choice of an item; -1 for the kinds that stay.
struct EquippedResponse {
  int diceId = -1, tokensId = -1, frameId = -1, themeId = -1, avatarId = -1;
  RECORD(diceId, tokensId, frameId, themeId, avatarId)
};
