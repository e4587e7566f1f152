#include "server/ChestOpening.h"

#include <cmath>

#include "base/Cipher.h"
#include "base/Random.h"
#include "server/GameServer.h"
#include "server/Rewards.h"

namespace {

using GACHA::CurrencyType;

constexpr size_t kIdLength = 24;
constexpr int kCardsOfOne = 3;      // of the same item in one chest, about
constexpr int kMysteryCards = 2;

int Between(Random& random, const std::vector<int>& range) {
  return range.empty() ? 0 : range.front() + random.Below(range.back() - range.front() + 1);
}

CardData CardOf(CurrencyType currency, int amount) {
  CardData card;
  card.RC = CardRewardCategory::Currency;
  card.IT = CardItemType(currency);
  card.A = amount;
  return card;
}

CardData CardsOfItem(Random& random, CardTier tier, int count) {
  CardData card;
  card.IT = CardItemType::Inventory;
  card.CT = tier;
  card.INT = EquipmentItemType::DICE;
  card.IID = 1 + random.Below(5);
  card.CR = card.CC = count;
  card.MCC = 10;
  card.L = 0;
  card.ST = 1;
  return card;
}

}  // namespace

GACHA::ChestContents Promise(const Economy::Chests::Contents& contents, int64_t bet, int brickFactor) {
  GACHA::ChestContents promised;
  promised.CCR = contents.cards;
  auto add = [&](CurrencyType currency, const auto& range, double times) {
    if (range.empty() || range.back() <= 0) return;
    promised.CR.push_back({currency, {int(range.front() * times), int(range.back() * times)}});
  };
  add(CurrencyType::COIN, contents.bets, double(bet));
  add(CurrencyType::BRICKS, contents.bricks, brickFactor);
  add(CurrencyType::GEMS, contents.gems, 1);
  if (contents.rare) promised.GC.push_back({CardTier::Rare, contents.rare});
  if (contents.epic) promised.GC.push_back({CardTier::Epic, contents.epic});
  return promised;
}

OpenChestResponse OpenChest(GameServer& server, PlayerAccount& player, const GACHA::ChestContents& promised,
                            int64_t, const std::string& reason) {
  Random random;
  OpenChestResponse won;
  won.CID = RandomId(kIdLength);
  int cards = Between(random, promised.CCR);
  auto deal = [&](CardTier tier, int count) {
    for (; count > 0; count -= kCardsOfOne)
      won.CA.push_back(CardsOfItem(random, tier, std::min(count, kCardsOfOne)));
  };
  for (auto& sure : promised.GC) cards -= sure.CO;
  deal(CardTier::Standard, cards);
  for (auto& sure : promised.GC) deal(sure.CT, sure.CO);
  Balances gift;
  for (auto& currency : promised.CR) {
    int amount = Between(random, currency.AR);
    if (amount <= 0) continue;
    won.CA.push_back(CardOf(currency.CUT, amount));
    if (currency.CUT == CurrencyType::COIN) gift.coins += amount;
    if (currency.CUT == CurrencyType::BRICKS) gift.bricks += amount;
    if (currency.CUT == CurrencyType::GEMS) gift.gems += amount;
  }
  won.CUR = {int(gift.coins), int(gift.gems), int(gift.bricks), 0, false};
  Give(server, player, gift, reason, {});
  return won;
}

OpenChestResponse OpenMysteryCard(GameServer&, PlayerAccount&, int64_t) {
  Random random;
  OpenChestResponse won;
  won.CA.push_back(CardsOfItem(random, CardTier::Rare, kMysteryCards));
  return won;
}
