/*
 * Takes a chest from the match that wins it, or from the store, to the cards it gives. A won chest
 * lies in a slot with its contents already promised, is started, can be hurried by videos, and is
 * opened free or for gems; a bought one is opened at once. The record is loaded when a Chests
 * object is made and written back whole, so a change lasts only if Save follows it. Opened chests
 * are remembered for a while: a repeated request finds its earlier answer there, before anything
 * is charged, and an offer of one more chest or a mystery card hangs on that entry.
 */
#include "server/Chests.h"

#include <algorithm>

#include "base/Cipher.h"
#include "base/Milliseconds.h"
#include "server/ChestOpening.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "server/GameServer.h"

namespace {

using GACHA::ChestState;
using Milliseconds::kSecond, Milliseconds::kMinute, Milliseconds::kHour, Milliseconds::kDay;

constexpr const char* kFeature = "chests";
constexpr size_t kIdLength = 24;
// This is how far back a repeated request still finds its answer, and how long one more chest or a
// mystery card can follow: the ninth chest pushes out the oldest.
constexpr size_t kRemembered = 8;  // opened chests
constexpr int kFirstPrice = 1;     // of one that hatches in no time

// The first chest differs only in its hatching time, given in seconds, and its base price. A kind
// of 3 hours gets a UA of 3 * kHour, in milliseconds like every moment here.
GACHA::StaticProperties RulesOf(const Economy::Chests::Won& kind, const Economy::Chests& prices,
                                bool isFirst) {
  using enum GACHA::CurrencyType;
  GACHA::StaticProperties rules;
  rules.UA = isFirst ? prices.firstSeconds * kSecond : kind.hours * kHour;
  rules.WA = {prices.videos, prices.minutesPerVideo * kMinute};
  rules.QU = {GEMS, isFirst ? kFirstPrice : kind.price, prices.gemsPerHour};
  rules.UAN = {GEMS, kind.priceOfMore, 0};
  return rules;
}

}  // namespace

Chests::Chests(GameServer& server, PlayerAccount& player)
    : server(server), player(player), kept(server.players.Load<KeptChests>(player.id, kFeature)) {
  // A moment that is too far away was noted while the clock was ahead.
  for (auto& slot : kept.slots)
    if (slot.UAT > server.Now() + slot.SPS.UA) {
      // Start sets the end exactly one hatching time ahead, so nothing valid lies beyond that.
      // With a UA of 3 hours, an end that seems 5 hours away is pulled back to 3.
      slot.UAT = server.Now() + slot.SPS.UA;
      Save();
    }
}

void Chests::Save() {
  server.players.Store(player.id, kFeature, kept);
}

const Economy::Chests& Chests::Prices() const {
  return server.configuration.Prices().chests;
}

// The reference points into kept.slots, so it doesn't survive adding or erasing a slot. An unknown
// id throws; callers needn't check.
GACHA::Slot& Chests::At(const std::string& id) {
  auto found = std::ranges::find(kept.slots, id, &GACHA::Slot::_id);
  if (found == kept.slots.end()) throw Refusal("there is no such chest");
  return *found;
}

// Null if the id isn't remembered. The pointer is stale after Unpack, which inserts at the front
// of the same vector.
OpenedChest* Chests::FindOpened(const std::string& id) {
  auto found = std::ranges::find_if(kept.opened, [&](auto& chest) { return chest.won.CID == id; });
  return found == kept.opened.end() ? nullptr : &*found;
}

// A price of 0 books nothing. Too few gems throw, so calling this before any change leaves the
// record as it was.
void Chests::Pay(int gems, const std::string& reason) {
  if (gems && !server.players.Book(player, {.gems = -gems}, reason)) throw Refusal("not_enough_gems");
}

// --- The slots ---

bool Chests::IsRented() const {
  return kept.rentedUntil > server.Now();
}

// The state stays HATCHING when the time is up; only the clock tells hatching from ready. At the
// very millisecond of UAT a chest is ready, so the two tests never both hold.
bool Chests::IsHatching(const GACHA::Slot& slot) const {
  return slot.ST == int(ChestState::HATCHING) && slot.UAT > server.Now();
}

bool Chests::IsReady(const GACHA::Slot& slot) const {
  return slot.ST == int(ChestState::HATCHING) && slot.UAT <= server.Now();
}

GACHA::FetchSlotResponse Chests::Slots() const {
  return {{kept.slots, CountSlots(), Prices().atOnce, IsRented() ? kept.rentedUntil : 0}, server.Now()};
}

// Stamps and stores the slot, so whatever else is to change in it must be set before this call.
GACHA::ChangedSlot Chests::Changed(GACHA::Slot& slot) {
  slot.CTM = server.Now();
  Save();
  return {slot};
}

// The bank level is read as a Raider's visit, so that winning a chest doesn't count as the owner
// looking in, which would move seenAt and could let raiders come.
int Chests::Win(const LobbiesModelData& lobby, int place) {
  // Takes the lowest number not in use: with chests in 0 and 2 it is 1. A chest in the rented slot
  // stays there when the rent ends, but no new one gets that number.
  int free = 0;
  while (std::ranges::count(kept.slots, free, &GACHA::Slot::I)) ++free;
  if (free >= CountSlots()) return -1;
  auto& prices = Prices();
  // Searched from the back, so the kinds must be sorted by rising fromBet. With 100, 500 and 1000,
  // a bet of 700 gets the kind from 500; a bet below the lowest gets no chest.
  auto kind = std::ranges::find_if(prices.won.rbegin(), prices.won.rend(),
                                   [&](auto& one) { return one.fromBet <= lobby.betCoins; });
  if (kind == prices.won.rend()) return -1;
  GACHA::Slot slot;
  slot._id = RandomId(kIdLength);
  slot.I = free;
  slot.CHT = int(kind->type);
  slot.LID = lobby.lobbyId;
  slot.RA = place;
  slot.bet = lobby.betCoins;
  slot.WAC = 0;
  slot.ST = int(ChestState::LOCKED);
  // The exchange answers the old value and sets the new one, so this is true just once per player.
  slot.IF = !std::exchange(kept.hadFirst, true);
  slot.SPS = RulesOf(*kind, prices, slot.IF);
  // A dear table brings better cards, but no more coins: chests are no way to win a bet back.
  int bank = City(server, player, City::Visitor::Raider).BankLevel();
  // At a table of 5000 with a bank whose bet is 2000, the contents are promised for 2000. The slot
  // still keeps 5000, the bet with which OpenChest picks items later.
  int64_t bet = std::min<int64_t>(lobby.betCoins, server.configuration.Bet(bank));
  // Assigns only the contents part and leaves the times and prices from RulesOf alone. It has to
  // come after that assignment, which replaces the whole of SPS.
  static_cast<GACHA::ChestContents&>(slot.SPS) = Promise(server.configuration, *kind, bet, bank);
  kept.slots.push_back(slot);
  Save();
  return slot.CHT;
}

GACHA::ChangedSlot Chests::Start(const GACHA::ChestVideo& wish) {
  GACHA::Slot& slot = At(wish.chestId);
  // A chest that was started before is answered as it is, so asking twice neither restarts the
  // time nor counts a video again.
  if (slot.ST == int(ChestState::LOCKED)) {
    // Ready chests don't count here: one that is done makes room for the next even before it is
    // opened.
    auto hatching = std::ranges::count_if(kept.slots, [this](auto& other) { return IsHatching(other); });
    if (hatching >= Prices().atOnce) throw Refusal("others come first");
    slot.ST = int(ChestState::HATCHING);
    slot.UAT = server.Now() + slot.SPS.UA;
    if (!wish.watched.empty()) CountForGoals(server, player, GoalType::Video);
  }
  return Changed(slot);
}

GACHA::ChangedSlot Chests::WatchVideo(const GACHA::ChestVideo& video) {
  GACHA::Slot& slot = At(video.chestId);
  // The request says how many videos were counted before this one. If it says 1 and WAC is already
  // 2, this video has been counted and only the answer is repeated.
  bool wasCounted = !video.watched.empty() && std::atoi(video.watched.c_str()) < slot.WAC;
  bool isReady = IsReady(slot);  // perhaps only since the video began
  bool hasNone = slot.IF || slot.WAC >= slot.SPS.WA.AC;
  if (wasCounted || (isReady && hasNone)) return Changed(slot);
  if (hasNone || (!isReady && !IsHatching(slot))) throw Refusal("no video can shorten this");
  // Reached by a hatching chest, or by one that became ready with videos to spare. The latter is
  // counted but not shortened, as Hurry would refuse it.
  ++slot.WAC;
  CountForGoals(server, player, GoalType::Video);
  return isReady ? Changed(slot) : Hurry(slot._id, slot.SPS.WA.RT);
}

GACHA::ChangedSlot Chests::Hurry(const std::string& id, int64_t milliseconds) {
  GACHA::Slot& slot = At(id);
  if (!IsHatching(slot)) throw Refusal("it isn't hatching");
  // The end may land in the past, which simply makes the chest ready: 20 minutes left, less 30, is
  // 10 minutes ago.
  slot.UAT -= milliseconds;
  return Changed(slot);
}

GACHA::RentedSlot Chests::RentSlot(const GACHA::SlotRequest& wish) {
  auto& packs = server.configuration.Values().iap.chestSlotUnlockPacks;
  auto pack = std::ranges::find_if(packs, [&](auto& one) { return std::to_string(one.id) == wish.type; });
  if (pack == packs.end()) throw Refusal("there is no such offer");
  // The answer to a rent before this one got lost.
  bool isOutdated = !wish.until.empty() && IsRented() && wish.until != std::to_string(kept.rentedUntil);
  if (isOutdated) throw Refusal("it is rented", Refusal::kOutdated);
  Pay(pack->gems, "chest slot");
  // A running rent is extended from its end, a lapsed one starts now: with 2 days left, a pack of
  // 7 days gives 9.
  kept.rentedUntil = std::max(server.Now(), kept.rentedUntil) + pack->days * kDay;
  Save();
  return {server.Now(), kept.rentedUntil};
}

// --- Opening them ---

OpenedChest& Chests::Unpack(const GACHA::ChestContents& contents, int type, int64_t bet, int price,
                            const std::string& reason, const std::string& id) {
  // Charged before anything is granted, since Pay throws when the gems don't suffice.
  Pay(price, reason);
  OpenedChest chest{OpenChest(server, player, contents, bet, reason), bet, {}, {}, {}};
  chest.won.CHT = type;
  chest.won.paid = price;
  if (id.size() == kIdLength) chest.won.CID = id;
  kept.opened.insert(kept.opened.begin(), std::move(chest));
  if (kept.opened.size() > kRemembered) kept.opened.resize(kRemembered);
  // The callers complete this entry and then save; nothing here does. The reference holds until
  // the next chest is inserted.
  return kept.opened.front();
}

OpenChestResponse Chests::Open(const GACHA::ChestRequest& wish) {
  if (auto before = FindOpened(wish.chestId)) return before->won;
  // A copy, because erase_if moves the slots about while it compares their ids with this one, and
  // the values are needed after the slot is gone.
  GACHA::Slot slot = At(wish.chestId);
  int price = slot.PriceNow(slot.UAT - server.Now());
  std::erase_if(kept.slots, [&](auto& other) { return other._id == slot._id; });
  OpenedChest& chest = Unpack(slot.SPS, slot.CHT, slot.bet, price, "chest", slot._id);
  chest.won.LID = slot.LID;
  chest.won.RA = slot.RA;
  // Holds the price of one more chest; anything but 0 means that the offer is still open.
  chest.won.oneMore = slot.SPS.UAN.A;
  chest.slot = slot;
  Save();
  if (player.profile.gachaFTUECompletionState != "true") {
    player.profile.gachaFTUECompletionState = "true";
    server.players.Save(player);
  }
  return chest.won;
}

OpenChestResponse Chests::OpenOneMore(const GACHA::OneMoreChest& like) {
  if (auto bought = FindOpened(like.newId)) return bought->won;
  // The request names the earlier chest only by type, lobby and place. As the latest come first,
  // the newest match with an open offer is taken.
  auto before = std::ranges::find_if(kept.opened, [&](auto& chest) {
    auto& slot = chest.slot;
    return slot && chest.won.oneMore && std::to_string(slot->CHT) == like.chestType &&
           std::to_string(slot->LID) == like.lobbyId && std::to_string(slot->RA) == like.rank;
  });
  if (before == kept.opened.end()) throw Refusal("no such chest was opened");
  // Setting the price to 0 closes the offer, so it can be used once. If the payment then fails,
  // the exception comes before Save and the stored offer stays open.
  int price = std::exchange(before->won.oneMore, 0);
  // Copied because Unpack inserts into the vector that `before` points into.
  GACHA::Slot slot = *before->slot;
  OpenChestResponse won = Unpack(slot.SPS, slot.CHT, slot.bet, price, "one more chest", like.newId).won;
  Save();
  return won;
}

OpenChestResponse Chests::RevealMystery(const GACHA::ChestRequest& wish) {
  OpenedChest* chest = FindOpened(wish.chestId);
  auto isMystery = [](auto& card) { return card.RC == CardRewardCategory::MysteryCard; };
  if (!chest || std::ranges::none_of(chest->won.CA, isMystery)) throw Refusal("it had no mystery card");
  // Granted on the first request and kept with its chest, so a later one gets the same card
  // without another grant or another video for the goals.
  if (!chest->mystery) {
    auto card = Promise(server.configuration, Prices().mystery, chest->bet, 1);
    card.hasAllItems = !chest->sold.empty();
    chest->mystery = OpenChest(server, player, card, chest->bet, "mystery card");
    chest->mystery->CID = wish.chestId;
    chest->mystery->CHT = chest->won.CHT;
    chest->mystery->sold = chest->won.sold;
    CountForGoals(server, player, GoalType::Video);
    Save();
  }
  return *chest->mystery;
}

// --- The store ---

GACHA::StoreChestsConfig Chests::OnSale() const {
  int bank = City(server, player).BankLevel();
  GACHA::StoreChestsConfig sale{{}, 1};
  for (auto& chest : Prices().sold) {
    // Buy doesn't take these contents from the request but makes its own promise, from the same
    // kind, bank level and bet.
    GACHA::RewardData reward{Promise(server.configuration, chest, server.configuration.Bet(bank), bank),
                             chest.price, chest.priceOfMore};
    sale.data.push_back({chest.id, chest.name, reward});
  }
  return sale;
}

OpenChestResponse Chests::Buy(const GACHA::BoughtChest& wish) {
  if (auto bought = FindOpened(wish.newId)) return bought->won;
  auto& sold = Prices().sold;
  auto kind = std::ranges::find(sold, wish.chestType, &Economy::Chests::Sold::id);
  if (kind == sold.end()) throw Refusal("there is no such chest");
  int price = kind->price;
  // A chestId asks for one more of a chest bought earlier: it must be of the same kind with its
  // offer still open, and costs what that offer says.
  if (!wish.chestId.empty()) {
    OpenedChest* before = FindOpened(wish.chestId);
    if (!before || before->sold != kind->id || !before->won.oneMore)
      throw Refusal("no such chest was bought");
    price = std::exchange(before->won.oneMore, 0);
  }
  int bank = City(server, player).BankLevel();
  int64_t bet = server.configuration.Bet(bank);
  OpenedChest& chest = Unpack(Promise(server.configuration, *kind, bet, bank), int(kind->type), bet, price,
                              "store chest", wish.newId);
  chest.sold = kind->id;
  chest.won.sold = kind->name;
  // Only a chest bought at the full price opens an offer, so one more chest doesn't lead to yet
  // another.
  if (wish.chestId.empty()) chest.won.oneMore = kind->priceOfMore;
  Save();
  return chest.won;
}
