/*
 * Works out what a chest holds in two steps. `Promise` turns the configured contents into ranges
 * of money and sure cards, scaled by the bet and the bank's level. `OpenChest` draws from that
 * promise: it books the money in one go, then deals the cards by tier and spreads each tier over a
 * few items. Both kinds of winnings gather in one `OpenChestResponse`, as a list of cards and as
 * totals per currency.
 */
#include "server/ChestOpening.h"

#include <algorithm>
#include <limits>

#include "base/Cipher.h"
#include "base/Random.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Rewards.h"

namespace {

using GACHA::CurrencyType;

constexpr size_t kIdLength = 24;
constexpr int kCardsOfOne = 3;  // of one item, about: nobody wants to turn over twenty

// Both ends can come up: {2, 5} gives 2 + Below(4), so 2 to 5. An empty range gives 0.
int Between(Random& random, const std::vector<int>& range) {
  return range.empty() ? 0 : range.front() + random.Below(range.back() - range.front() + 1);
}

void AddMoney(OpenChestResponse& won, CurrencyType currency, int amount) {
  if (amount < 1) return;
  CardData card;
  card.RC = CardRewardCategory::Currency;
  card.IT = CardItemType(currency);
  card.A = amount;
  won.CA.push_back(card);
  // The currency's number is the index, so this order must follow `CurrencyType`. It isn't the
  // order in which `Give` gets the amounts.
  int* const totals[] = {&won.CUR.C, &won.CUR.B, &won.CUR.G, &won.CUR.E};
  *totals[int(currency)] += amount;
}

// How many cards there are of each tier: those that are sure, and the others as luck has it.
std::map<CardTier, int> Deal(Random& random, const GACHA::ChestContents& promised,
                             const Economy::Chests& prices) {
  std::map<CardTier, int> tiers;
  // Sure cards are part of the total: 10 with 2 sure ones leave 8 to luck. If more are sure than
  // that, they all stay and luck adds none.
  int left = Between(random, promised.CCR);
  for (auto& sure : promised.GC) {
    tiers[sure.CT] += sure.CO;
    left -= sure.CO;
  }
  for (; left > 0; --left) {
    int luck = random.Below(100);
    // Epic is asked first, as `isRare` holds for its rolls too. With 5 and 20 percent, 0 to 4 is
    // epic, 5 to 24 rare, the rest standard.
    bool isEpic = luck < prices.percentEpic, isRare = luck < prices.percentEpic + prices.percentRare;
    ++tiers[isEpic ? CardTier::Epic : isRare ? CardTier::Rare : CardTier::Standard];
  }
  return tiers;
}

}  // namespace

GACHA::ChestContents Promise(const Configuration& configuration, const Economy::Chests::Contents& contents,
                             int64_t bet, int bankLevel) {
  GACHA::ChestContents promised;
  promised.CCR = contents.cards;
  auto add = [&](CurrencyType currency, const auto& range, double worth) {
    if (range.empty() || range.back() <= 0) return;
    // Fractions are cut off: {1, 3} at a worth of 1.5 becomes {1, 4}.
    promised.CR.push_back({currency, {int(range.front() * worth), int(range.back() * worth)}});
  };
  add(CurrencyType::COIN, contents.bets, double(bet));
  add(CurrencyType::GEMS, contents.gems, 1);
  add(CurrencyType::BRICKS, contents.bricks, configuration.Prices().BrickFactor(bankLevel));
  if (contents.rare) promised.GC.push_back({CardTier::Rare, contents.rare});
  if (contents.epic) promised.GC.push_back({CardTier::Epic, contents.epic});
  promised.hasMystery = contents.hasMystery;
  promised.hasAllItems = contents.hasAllItems;
  return promised;
}

OpenChestResponse OpenChest(GameServer& server, PlayerAccount& player, const GACHA::ChestContents& promised,
                            int64_t bet, const std::string& reason, const std::string& once) {
  Random random = server.Chance();
  OpenChestResponse won;
  won.CID = RandomId(kIdLength);
  for (auto& currency : promised.CR) AddMoney(won, currency.CUT, Between(random, currency.AR));
  auto& money = won.CUR;
  Give(server, player, {money.C, money.G, money.B, money.E}, reason, once, &money.discardEnergies);

  // Whatever the table was, cards that nothing needs any more are worth the player's own bets.
  int bank = City(server, player, City::Visitor::Raider).BankLevel();
  int64_t ownBet = std::min(bet, server.configuration.Bet(bank));
  Items items(server, player);
  int64_t highestBet = promised.hasAllItems ? std::numeric_limits<int64_t>::max() : bet;
  for (auto [tier, count] : Deal(random, promised, server.configuration.Prices().chests)) {
    auto possible = items.InChests(highestBet);
    std::erase_if(possible, [&](auto& prize) { return prize.tier != tier; });
    // Rounded up, but no more than the tier has: 7 cards go to 3 items.
    int kinds = std::min(int(possible.size()), (count + kCardsOfOne - 1) / kCardsOfOne);
    for (; kinds > 0; --kinds) {
      // What still needs cards comes first.
      auto complete = std::ranges::stable_partition(
          possible, [&](auto& prize) { return items.NeedsCards(prize.kind, prize.id); });
      size_t needing = possible.size() - complete.size();
      // The partition has put the needing items in front, so a draw below their number finds one
      // of them.
      auto prize = possible.begin() + random.Below(int(needing ? needing : possible.size()));
      // The share is rounded up anew each round, so nothing is left over: 7 cards for 3 items go
      // out as 3, 2 and 2.
      int cards = (count + kinds - 1) / kinds;
      won.CA.push_back(items.GiveCards(prize->kind, prize->id, cards, ownBet));
      // The money was booked above; this line raises only the coins that the answer shows.
      if (auto& spare = won.CA.back().CU) money.C += spare->A;
      possible.erase(prize);
      count -= cards;
    }
  }
  if (promised.hasMystery) {
    CardData hidden;
    hidden.RC = CardRewardCategory::MysteryCard;
    hidden.IT = CardItemType::Inventory;
    won.CA.push_back(hidden);
  }
  return won;
}
