#pragma once

#include <vector>

#include "items/ItemRecords.h"
#include "net/EquippedItem.h"
#include "server/Players.h"

class Configuration;
class GameServer;

// What the dice that a player wears add to.
enum class Power { Coins, Experience, Raids };

// What a player has of the catalogue's items and wears, brought up to this moment.
class Items {
 public:
  Items(GameServer& server, PlayerAccount& player);

  // An item that comes in cards.
  struct Prize {
    EquipmentItemType kind;
    int id;
    CardTier tier;
  };
  // Those whose cards can be won at that bet.
  static std::vector<Prize> InChests(const Configuration& configuration, int64_t bet);
  std::vector<Prize> InChests(int64_t bet) const;
  // Gives cards of it, which may unlock it. Those that nothing needs any more become coins: they are booked,
  // and stand in the card's `CU`.
  CardData GiveCards(EquipmentItemType kind, int id, int count, int64_t bet);
  bool NeedsCards(EquipmentItemType kind, int id) const;

  // As it stands for this player; refuses what isn't in the catalogue.
  EquipmentItemData Find(EquipmentItemType kind, int id) const;
  bool Has(EquipmentItemType kind, int id) const;
  // All that differs from the catalogue, in its lists.
  EquipmentData Changed() const;

  // What isn't possible is refused.

  EquipmentItemData Buy(EquipmentItemType kind, int id);
  // `seen` is how many the player had watched when the video began: one that was counted before isn't again.
  EquipmentItemData WatchVideo(EquipmentItemType kind, int id, int seen);
  // `seen` is the level that the player wanted to leave.
  EquipmentItemData Upgrade(EquipmentItemType kind, int id, int seen);
  void Wear(EquipmentItemType kind, int id);
  // For a time, after which it is locked again and taken off.
  void Lend(EquipmentItemType kind, int id, int64_t milliseconds);

  // That amount, with what the worn dice add.
  int64_t With(Power power, int64_t amount) const;
  // What dice of that level add.
  static DiceItemConfig PowersOf(const EquipmentItemData& dice);

 private:
  struct Own {
    EquipmentItemType kind = EquipmentItemType::DICE;
    int id = 0, level = 0, count = 0;
    EuipmentItemStatus state = EuipmentItemStatus::LOCKED;
    int64_t until = 0;  // of what is lent
    RECORD(kind, id, level, count, state, until)
  };
  struct Kept {
    std::vector<Own> items;
    RECORD(items)
  };
  EquipmentItemData AsOwned(const EquipmentItemData& item, const Own& own) const;
  const Own* OwnOf(EquipmentItemType kind, int id) const;
  void Keep(EquipmentItemType kind, const EquipmentItemData& item);
  void Pay(UpgradeCurrencyType currency, int amount, const std::string& reason);
  void TakeBackWhatWasLent();
  // The worn dice's powers go with them, for everybody to see.
  void TellPowers();

  GameServer& server;
  PlayerAccount& player;
  Kept kept;
};
