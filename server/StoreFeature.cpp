/*
 * Turns a proven purchase into coins, gems, energies or freedom from ads, and rotates the offer
 * that a player sees in the store. Book checks the token, then either repeats the answer stored
 * for it or works out the goods from the packs and offers, credits the player and stores the
 * answer, so that a token pays once. TellStoreOffer keeps a RegularOffer record per player and
 * copies its number into profile.offerPack. The two meet in that field: AddOffer clears it when
 * the offer on show is bought.
 */
#include <algorithm>

#include "base/Milliseconds.h"
#include "base/PurchaseToken.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "server/SetRight.h"
#include "store/PurchaseRecords.h"

// What players buy for money.

namespace {

constexpr size_t kLongestToken = 200;

// The last offer that came by itself.
struct RegularOffer {
  static constexpr const char* kept = "store offer";
  int number = 0;
  // With 0 the age is the whole of server.Now(), so a player without a record gets the first offer
  // as soon as they have enough matches.
  int64_t begun = 0;
  bool isOver = true;
  std::vector<int64_t> later;  // when it began, if the clock hasn't reached that yet
  RECORD(number, begun, isOver, later)
};

// An unknown product yields 0 instead of an error, so that AddPack can ask three lists about the
// same product.
int AmountIn(const std::vector<Packs>& packs, const std::string& product) {
  auto found = std::ranges::find(packs, product, &Packs::pid);
  return found == packs.end() ? 0 : found->Amount();
}

// Overwrites all three amounts, with 0 where nothing matches. It has to run before AddOffer, whose
// coins and gems it would otherwise wipe out.
void AddPack(const IAPConfig& packs, int bankLevel, BookedPurchase& bought) {
  bought.coins = AmountIn(packs.CoinsFor(bankLevel), bought.productId);
  bought.gems = AmountIn(packs.Gems(), bought.productId);
  bought.energies = AmountIn(packs.energyPacks.packs, bought.productId);
}

// An offer is paid for also when the player has a newer one by now.
void AddOffer(const GameConfig& values, int bankLevel, PlayerProfileData& profile, BookedPurchase& bought) {
  if (!values.iapoffers.offerPacks) return;
  auto& offers = *values.iapoffers.offerPacks;
  // Entry 0 stands for no offer, so the search begins at 1 and i can be compared with
  // profile.offerPack directly.
  for (size_t i = 1; i < offers.size(); ++i) {
    if (offers[i].pid != bought.productId) continue;
    auto value = offers[i].ValueFor(bankLevel);
    bought.coins = value.coins;
    bought.gems = value.gems;
    bought.noAds = values.start.noAdsOfferFlag && !profile.noAds;
    if (profile.offerPack == int(i)) profile.offerPack = 0;
  }
}

Json Book(Call& call) {
  auto& server = call.server;
  auto purchase = call.Body<ShopPurchase>();
  auto& profile = call.player.profile;
  // The length is tested first, so a longer token doesn't reach the check of its contents.
  bool isPaid = purchase.purchaseToken.size() <= kLongestToken &&
                IsPurchaseToken(purchase.productId, purchase.purchaseToken, server.secrets.m_ClientSecret);
  if (!isPaid) throw Refusal("this purchase isn't valid");

  BookedPurchase bought;
  auto before =
      server.database.Ask("SELECT player, answer FROM purchases WHERE token = ?", {purchase.purchaseToken});
  if (!before.empty()) {
    // A token belongs to the player who booked it first.
    if (before[0][0].Text() != call.player.id) throw Refusal("another player has it");
    bought = FromJson<BookedPurchase>(before[0][1].Text());
  } else {
    bought.productId = purchase.productId;
    int bankLevel = City(server, call.player).BankLevel();
    AddPack(server.configuration.Values().iap, bankLevel, bought);
    AddOffer(server.configuration.Values(), bankLevel, profile, bought);
    if (purchase.productId == kNoAdsProduct) bought.noAds = 1;
    // An unknown product has left every amount at zero, and the refusal comes before anything is
    // stored or credited.
    if (!bought.coins && !bought.gems && !bought.energies && !bought.noAds)
      throw Refusal("there is no such product");
    if (bought.noAds) profile.noAds = 1;
    server.players.Save(call.player);
    // All of it, however much energy the player has.
    server.players.Book(call.player, {bought.coins, bought.gems, 0, bought.energies},
                        "bought " + bought.productId);
    server.database.Change("INSERT INTO purchases VALUES(?, ?, ?, ?)",
                           {purchase.purchaseToken, call.player.id, server.Now(), ToJson(bought)});
  }
  // The balances are filled in for both paths and after the answer was stored, so a repeated
  // request gets the old goods with today's balances.
  bought.currency = {profile.coins, profile.gems, profile.bricks, profile.energies};
  return ToTree(bought);
}

}  // namespace

// One that was bought is gone before its time; one that an operator has ordered stays.
void TellStoreOffer(GameServer& server, PlayerAccount& player) {
  auto& rules = server.configuration.Prices().storeOffer;
  auto& offers = server.configuration.Values().iapoffers.offerPacks;
  int count = offers ? int(offers->size()) - 1 : 0;  // the first stands for none
  if (count < 1 || player.profile.totalMatches < rules.fromMatches) return;
  auto last = server.players.Load<RegularOffer>(player.id, RegularOffer::kept);
  // A corrected time is stored at once, because the last branch below returns without storing.
  if (SetRight(server.Now(), last.later, last.begun))
    server.players.Store(player.id, RegularOffer::kept, last);
  int64_t age = server.Now() - last.begun;
  // This comes before the test for the end of an offer, so one that ran out while the player was
  // away is replaced directly.
  if (age >= rules.everyDays * Milliseconds::kDay) {
    // The numbers go round from 1 to count: with three offers 0 gives 1, 2 gives 3 and 3 gives 1
    // again. A number left from a longer list falls back into the range too.
    last = {last.number % count + 1, server.Now(), false, last.later};
    player.profile.offerPack = last.number;
  } else if (!last.isOver && age >= rules.hours * Milliseconds::kHour) {
    last.isOver = true;
    if (player.profile.offerPack == last.number) player.profile.offerPack = 0;
  } else {
    return;
  }
  server.players.Save(player);
  server.players.Store(player.id, RegularOffer::kept, last);
}

Feature StoreFeature(GameServer&) {
  return {{{"POST", NetworkConstant::bookPurchase, Book}}, {}, {}};
}
