#include <algorithm>

#include "base/PurchaseToken.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "store/PurchaseRecords.h"

// What players buy for money.

namespace {

constexpr size_t kLongestToken = 200;

// What a pack holds, with what a sale adds.
int Amount(const Packs& pack) {
  return pack.qty + (pack.sale.enable ? int(int64_t(pack.qty) * pack.sale.more / 100) : 0);
}

const Packs* Find(const std::vector<Packs>& packs, const std::string& product) {
  auto found = std::ranges::find(packs, product, &Packs::pid);
  return found == packs.end() ? nullptr : &*found;
}

void AddPack(const IAPConfig& packs, int bankLevel, BookedPurchase& bought) {
  for (auto& band : packs.coinPacks) {
    bool isIn = band.minLevel <= bankLevel && (bankLevel <= band.maxLevel || band.maxLevel == -1);
    if (auto pack = isIn ? Find(band.packs, bought.productId) : nullptr) bought.coins = Amount(*pack);
  }
  for (auto& group : packs.gemPacks)
    if (auto pack = Find(group.packs, bought.productId)) bought.gems = Amount(*pack);
  if (auto pack = Find(packs.energyPacks.packs, bought.productId)) bought.energies = Amount(*pack);
}

// An offer is paid for also when the player has a newer one by now.
void AddOffer(const GameConfig& values, int bankLevel, PlayerProfileData& profile, BookedPurchase& bought) {
  if (!values.iapoffers.offerPacks) return;
  auto& offers = *values.iapoffers.offerPacks;
  for (size_t i = 1; i < offers.size(); ++i) {
    if (offers[i].pid != bought.productId) continue;
    for (auto& [level, value] : offers[i].qty)
      if (level.min <= bankLevel && (bankLevel <= level.max || level.max == 0))
        bought.coins = value.coins, bought.gems = value.gems;
    bought.noAds = values.start.noAdsOfferFlag && !profile.noAds;
    if (profile.offerPack == int(i)) profile.offerPack = 0;
  }
}

Json Book(Call& call) {
  auto& server = call.server;
  auto purchase = call.Body<ShopPurchase>();
  auto& profile = call.player.profile;
  bool isPaid = purchase.purchaseToken.size() <= kLongestToken &&
                IsPurchaseToken(purchase.productId, purchase.purchaseToken, server.secrets.m_ClientSecret);
  if (!isPaid) throw Refusal("this purchase isn't valid", 401);

  BookedPurchase bought;
  auto before =
      server.database.Ask("SELECT player, answer FROM purchases WHERE token = ?", {purchase.purchaseToken});
  if (!before.empty()) {
    if (before[0][0].Text() != call.player.id) throw Refusal("another player has it");
    bought = FromJson<BookedPurchase>(before[0][1].Text());
  } else {
    bought.productId = purchase.productId;
    int bankLevel = City(server, call.player).BankLevel();
    AddPack(server.configuration.Values().iap, bankLevel, bought);
    AddOffer(server.configuration.Values(), bankLevel, profile, bought);
    if (purchase.productId == kNoAdsProduct) bought.noAds = 1;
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
  bought.currency = {profile.coins, profile.gems, profile.bricks, profile.energies};
  return ToTree(bought);
}

}  // namespace

Feature StoreFeature(GameServer&) {
  return {{{"POST", NetworkConstant::bookPurchase, Book}}, {}, {}};
}
