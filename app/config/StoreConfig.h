#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

struct IAPSale {
  bool enable = false;
  int more = 0;
  int newqty = 0;  // not read
  RECORD(enable, more, newqty)
};

// One pack on the store's shelves.
struct Packs {
  std::string alias;  // not read
  int qty = 0;
  int price = 0;    // no more than a note, as in all packs: players pay what the phone's shop asks
  std::string pid;  // the product
  bool mostpopular = false;
  bool bestvalue = false;
  IAPSale sale;
  std::string assetKey;
  RECORD(alias, qty, price, pid, mostpopular, bestvalue, sale, assetKey)

  // What the player gets, with what a sale adds.
  int Amount() const { return qty + (sale.enable ? int(int64_t(qty) * sale.more / 100) : 0); }
};

// They grow with the player's bank.
struct CoinPack {
  int minLevel = -1;
  int maxLevel = -1;  // -1: and all above
  std::vector<Packs> packs;
  RECORD(minLevel, maxLevel, packs)
};

struct PackList {
  std::vector<Packs> packs;
  RECORD(packs)
};
using GemPack = PackList;
using EnergyPack = PackList;
using IAPTreasurePack = PackList;

// One offer of another slot for chests.
struct ChestSlotUnlockPack {
  std::string pid;  // not read
  int id = 0;
  std::string slug;  // not read
  int days = 0;
  int price = 0;
  int gems = 0;
  RECORD(pid, id, slug, days, price, gems)
};

struct NotEnoughPack {
  std::vector<std::string> coinspacks;
  std::vector<std::string> gemspacks;
  RECORD(coinspacks, gemspacks)
};

struct offerPack {
  RecordTable DescribeRecord() const { return {}; }
};

struct IAPConfig {
  std::vector<offerPack> offerPacks;  // not read: see OfferIAPConfig
  std::vector<CoinPack> coinPacks;
  std::vector<GemPack> gemPacks;
  std::vector<ChestSlotUnlockPack> chestSlotUnlockPacks;
  EnergyPack energyPacks;
  IAPTreasurePack IAPTreasurePacks;  // not read
  std::optional<NotEnoughPack> NotEnoughNormalPacks;
  std::optional<NotEnoughPack> NotEnoughResultPacks;
  RECORD(offerPacks, coinPacks, gemPacks, chestSlotUnlockPacks, energyPacks, IAPTreasurePacks,
         NotEnoughNormalPacks, NotEnoughResultPacks)

  // What is on the shelves for a player with that bank.
  std::vector<Packs> CoinsFor(int bankLevel) const {
    for (auto& band : coinPacks)
      if (band.minLevel <= bankLevel && (bankLevel <= band.maxLevel || band.maxLevel == -1))
        return band.packs;
    return {};
  }
  std::vector<Packs> Gems() const { return gemPacks.empty() ? std::vector<Packs>() : gemPacks.front().packs; }
};

struct COfferLevelData {
  struct Level {
    int min = 0;
    int max = 0;
    RECORD(min, max)
  };
  struct Value {
    int coins = 0;
    int gems = 0;
    RECORD(coins, gems)
  };
  Level level;
  Value value;
  RECORD(level, value)
};

struct OfferPack {
  struct Sale {
    bool enable = false;
    int off = 0;
    RECORD(enable, off)
  };
  int id = 0;
  std::string alias;
  int price = 0;
  std::vector<COfferLevelData> qty;  // by bank level
  std::string pid;
  std::string bid;
  Sale sale;
  RECORD(id, alias, price, qty, pid, bid, sale)

  // What is in it for a player with that bank.
  COfferLevelData::Value ValueFor(int bankLevel) const {
    for (auto& [level, value] : qty)
      if (level.min <= bankLevel && (bankLevel <= level.max || level.max == 0)) return value;
    return {};
  }
};

struct OfferIAPConfig {
  std::optional<std::vector<OfferPack>> offerPacks;
  RECORD(offerPacks)
};

// Art of the treasure event, by its keys in the asset store.
struct IapTreasureEventConfig {
  std::string IAPTresurepath;
  std::string Box_;
  std::string IAPTreasure_Header;
  std::string IAPTreasure_Icon;
  RECORD(IAPTresurepath, Box_, IAPTreasure_Header, IAPTreasure_Icon)
};

struct GachaConfig {
  int chestSlotPurchaseType = 0;
  RECORD(chestSlotPurchaseType)
};
