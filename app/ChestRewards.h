#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "net/Currencies.h"

struct Money;

// A reward of cards and currency: what a chest holds, and what the daily login, cities and goals give.

enum class ChestType {
  Bronze = 0,
  Silver = 1,
  Gold = 2,
  HandCrafted = 4,
  Crystal = 5,
  Platinum = 6,
  Diamond = 7
};
ENUM_NAMES(ChestType, Bronze, Silver, Gold, HandCrafted, Crystal, Platinum, Diamond)

enum class CardRewardCategory { Card, MysteryCard, Currency, Others };
enum class CardItemType { Coins, Bricks, Gems, Energy, Inventory };
ENUM_NAMES(CardItemType, Coins, Bricks, Gems, Energy, Inventory)
enum class CardTier { Standard, Rare, Epic };
ENUM_NAMES(CardTier, Standard, Rare, Epic)
enum class EquipmentItemType { DICE, FRAME, TOKEN, THEME, AVATAR, EMOJI };
ENUM_NAMES(EquipmentItemType, DICE, FRAME, TOKEN, THEME, AVATAR, EMOJI)

struct ExtraCurrency {
  GACHA::CurrencyType CUT = GACHA::CurrencyType::COIN;
  int A = 0;  // amount
  int EC = 0;
  RECORD(CUT, A, EC)
};

// One card. The short names are the server's: they are spelled out beside them.
struct CardData {
  CardRewardCategory RC = CardRewardCategory::Card;
  CardItemType IT = CardItemType::Coins;
  CardTier CT = CardTier::Standard;
  int A = -1;                                       // amount of a currency
  int IID = -1;                                     // the item's id
  EquipmentItemType INT = EquipmentItemType::DICE;  // the item's kind
  int CR = -1;                                      // cards received now
  int CC = -1;                                      // cards held afterwards
  int MCC = -1;                                     // cards that the next upgrade needs
  int L = -1;                                       // the item's level
  std::optional<ExtraCurrency> CU;                  // given with the card
  int ST = -1;                                      // the item's state afterwards
  bool isNew = false;                               // with it the player has the item
  RECORD(RC, IT, CT, A, IID, INT, CR, CC, MCC, L, CU, ST, isNew)
};

struct GacahCurrency {
  int C = 0;
  int G = 0;
  int B = 0;
  int E = 0;
  bool discardEnergies = false;
  RECORD(C, G, B, E, discardEnergies)
};
// All of it that flies to the counters.
Money MoneyOf(const GacahCurrency& given);

struct OpenChestResponse {
  std::string CID;           // the chest
  std::vector<CardData> CA;  // in the order of their revealing
  GacahCurrency CUR;         // all that was booked, with the coins for cards that nobody needs
  int CHT = 0;               // a ChestType
  int LID = 0, RA = 0;       // the lobby that gave it, and the place there
  int paid = 0;              // the gems that it took
  int oneMore = 0;           // the gems for another one right now; 0: there is none
  std::string sold;          // what the store calls it: "Pro"; empty for others
  RECORD(CID, CA, CUR, CHT, LID, RA, paid, oneMore, sold)
};
