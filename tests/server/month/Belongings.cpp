/*
 * Plays a resident's part with chests, items and the store, through the three functions at the
 * end. OpenChests empties slots and sets closed chests hatching, UseItems improves dice and buys
 * looks, and GoShopping pays for packs, a slot and a chest. Each reads what the server tells,
 * decides, and posts a request. Gems held back and shares of the purse keep a resident from
 * spending everything on one thing, and the profile is mostly read again between purchases because
 * the one before may have changed it.
 */
#include "base/PurchaseToken.h"
#include "base/Text.h"
#include "chests/ChestRecords.h"
#include "items/ItemRecords.h"
#include "store/PurchaseRecords.h"
#include "tests/server/month/Resident.h"

// Chests and what comes out of them, and the store.

namespace {

using namespace GACHA;

constexpr int kGemsKept = 40, kGemsForRoom = 200;     // beside what is bought
constexpr int kShareForDice = 2, kShareForLooks = 4;  // nobody gives more than that part of what they have

// All that an opened chest still offers.
void LookInto(Resident& who, const OpenChestResponse& won) {
  bool hasMystery =
      std::ranges::any_of(won.CA, [](auto& card) { return card.RC == CardRewardCategory::MysteryCard; });
  if (hasMystery && who.habit.hasTimeForVideos)
    who.Post(NetworkConstant::GachaMysteryCard, ChestRequest{won.CID});
}

void Open(Resident& who, const Slot& slot) {
  auto won = who.Post<OpenChestResponse>(NetworkConstant::OpenChest, ChestRequest{slot._id});
  LookInto(who, won);
  // For a oneMore of 15 this needs 15 * 4 + 40 = 100 gems; zero means no request. The second
  // chest's own oneMore isn't followed up, so it ends there.
  if (won.oneMore && who.Profile().gems >= won.oneMore * 4 + kGemsKept)
    LookInto(who, who.Post<OpenChestResponse>(NetworkConstant::OpenOneMoreChestFromLobby,
                                              OneMoreChest{std::to_string(slot.CHT), std::to_string(slot.LID),
                                                           std::to_string(slot.RA), RandomId(24)}));
}

// With a share of 2, a price of 300 needs 600 in the purse. The currency is the index into the
// list, whose order must match the enum; VIDEO is ruled out first because it has no entry there.
// The product is taken in 64 bits so that it can't overflow.
bool CanPay(const PlayerProfileData& own, UpgradeCurrencyType currency, int amount, int share) {
  const int64_t has[] = {own.coins, own.bricks, own.gems, own.energies};
  return currency != UpgradeCurrencyType::VIDEO && has[int(currency)] >= int64_t(amount) * share;
}

void Change(Resident& who, const char* path, EquipmentItemType kind, int id, const SeenItem& seen = {}) {
  who.Post(Fill(path, int(kind), id), seen);
}

// Makes the dice stronger that they have, and wears the best.
void MindDice(Resident& who, std::vector<EquipmentItemData> dices) {
  // If no die adds to the coins, die 0 is worn.
  int best = 0, bestBoost = 0;
  for (auto& dice : dices) {
    if (dice.state == EuipmentItemStatus::LOCKED) continue;
    // The catalogue's upgrades have to be filled in before the die is asked for its next and
    // current one.
    dice.upgrades = who.catalogue.Find(EquipmentItemType::DICE, dice.id)->upgrades;
    auto next = dice.IsMaxedOut() ? nullptr : dice.GetNextUpgrade();
    // A lent die isn't upgraded, but it may still be worn.
    bool isLent = dice.exp > 0;
    if (next && !isLent && dice.count >= next->cardRequired &&
        CanPay(who.Profile(), next->upgradeCurrency.currencyType, next->upgradeCurrency.amount,
               kShareForDice))
      Change(who, NetworkConstant::UpgradeDice, EquipmentItemType::DICE, dice.id, {.level = dice.level++});
    // An upgrade above has already raised dice.level, having sent the level before it, so the
    // boost compared here is that of the improved die. Among equals the first one stays.
    if (int boost = dice.GetCurrentUpgrade()->coinBoost; boost > bestBoost) best = dice.id, bestBoost = boost;
  }
  // A negative diceId counts as die 0, which saves a needless request.
  if (best != std::max(0, who.Profile().equippedItem.diceId))
    Change(who, NetworkConstant::EquipItem, EquipmentItemType::DICE, best);
}

// One new thing a look, when money isn't short.
void DressUp(Resident& who, const PlayerProfileData& own, const EquipmentData& owned) {
  for (auto kind : {EquipmentItemType::THEME, EquipmentItemType::AVATAR})
    for (auto& item : who.catalogue.GetEquipmentData(kind)) {
      auto mine = owned.Find(kind, item.id);
      // What the inventory doesn't list is judged by its state in the catalogue.
      if ((mine ? mine->state : item.state) != EuipmentItemStatus::LOCKED) continue;
      if (!CanPay(own, item.currencyType, item.amount, kShareForLooks)) continue;
      Change(who, NetworkConstant::PurchaseItem, kind, item.id);
      // Returning here keeps it to one purchase, so the profile handed in needn't be read again.
      // Themes come before avatars.
      return Change(who, NetworkConstant::EquipItem, kind, item.id);
    }
}

void Pay(Resident& who, const std::string& product) {
  // The random id gives each purchase a token of its own, even when the same product is bought
  // every week.
  std::string token = PurchaseToken(product, RandomId(12), who.secrets.m_ClientSecret);
  who.Post(NetworkConstant::bookPurchase, ShopPurchase{product, token});
}

void RentSlot(Resident& who) {
  // The first pack is taken for the cheapest, so the configuration has to list it first. At 100
  // gems it is rented from 300 on.
  auto& cheapest = who.config.iap.chestSlotUnlockPacks.front();
  bool isRented = who.See<FetchSlotResponse>(NetworkConstant::FetchSlotData).SS.PCSET > 0;
  if (!isRented && who.Profile().gems >= cheapest.gems + kGemsForRoom)
    who.Post(NetworkConstant::PurchaseSlot, SlotRequest{std::to_string(cheapest.id)});
}

}  // namespace

void OpenChests(Resident& who) {
  auto slots = [&] { return who.See<FetchSlotResponse>(NetworkConstant::FetchSlotData); };
  auto [all, now] = slots();
  bool isFull = int(all.S.size()) >= all.MS;
  for (Slot& slot : all.S) {
    bool isReady = slot.ST == int(ChestState::HATCHING) && slot.UAT <= now;
    // Whoever has gems makes room for the next one.
    bool isInTheWay = isFull && who.Profile().gems >= slot.PriceNow(slot.UAT - now) + kGemsForRoom;
    if (!isReady && !isInTheWay) continue;
    Open(who, slot);
    // One opened chest is room enough, so no further one is paid for; those that are ready are
    // still opened.
    isFull = false;
  }
  int hatching = 0;
  // The slots are asked for again, as the opened chests have changed them.
  for (Slot& slot : slots().SS.S) {
    bool isHatching = slot.ST == int(ChestState::HATCHING);
    // Once PUC chests are counted, closed ones stay closed. Those already hatching are never
    // skipped, so they still get their video below.
    if (!isHatching && hatching == all.PUC) continue;
    if (!isHatching) who.Post(NetworkConstant::UnlockChest, ChestRequest{slot._id});
    ++hatching;
    // A chest set hatching just now has isHatching false and waits for the next look for its first
    // video.
    if (isHatching && who.habit.hasTimeForVideos && !slot.IF && slot.WAC < slot.SPS.WA.AC)
      who.Post(NetworkConstant::ReduceTimeByWatchingAd, ChestVideo{slot._id, std::to_string(slot.WAC)});
  }
}

void UseItems(Resident& who) {
  auto owned = who.See<EquipmentData>(NetworkConstant::GetUserInventory);
  MindDice(who, owned.dices);
  // The profile is read after the dice have been paid for, so looks are measured by what is left.
  DressUp(who, who.Profile(), owned);
}

void GoShopping(Resident& who, bool isNewWeek) {
  if (isNewWeek)
    for (auto& product : who.habit.buysEachWeek) Pay(who, product);
  auto own = who.Profile();
  // Zero stands for no offer. Only those who buy each week take one, but they do so at any look,
  // not just in a new week.
  if (own.offerPack && !who.habit.buysEachWeek.empty())
    Pay(who, who.config.iapoffers.offerPacks->at(size_t(own.offerPack)).pid);
  RentSlot(who);
  auto chests = who.See<StoreChestsConfig>(NetworkConstant::StoreChestsConfig).data;
  // Dearest first, and the first that leaves 40 gems is bought: with 95 gems and prices of 100, 50
  // and 10, it is the one for 50.
  std::ranges::sort(chests, std::greater(), [](auto& chest) { return chest.P.A; });
  for (auto& chest : chests) {
    if (who.Profile().gems < chest.P.A + kGemsKept) continue;
    auto won =
        who.Post<OpenChestResponse>(NetworkConstant::PurchaseChest, BoughtChest{chest.ID, "", RandomId(24)});
    return LookInto(who, won);
  }
}
