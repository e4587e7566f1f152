/*
 * Combines the catalogue with what is kept for one player, and applies the rules for winning,
 * buying, lending, upgrading and wearing items. Find returns a merged copy; a method changes that
 * copy and hands it to Keep, which stores it. Payment comes before the change, and a refusal is
 * thrown. The powers of the worn dice are copied into the profile, where With reads them, so they
 * have to be renewed when that dice changes.
 */
#include "server/Items.h"

#include <algorithm>

#include "server/DailyGoals.h"
#include "server/GameServer.h"
#include "server/Rewards.h"

namespace {

constexpr const char* kFeature = "items";
using enum EuipmentItemStatus;

// Not the player's own, though it may be lent.
bool IsToWin(const EquipmentItemData& item) {
  return item.state == LOCKED || item.exp > 0;
}

// Cards that it can still take in: to be unlocked, and for all levels to come.
int CardsWanted(const EquipmentItemData& item) {
  // An item to win that needs 10 cards, with later steps of 20 and 30 and 15 cards in hand, takes
  // 45 more.
  int wanted = IsToWin(item) ? item.cardRequired : 0;
  for (auto& step : item.upgrades)
    if (step.level > item.level) wanted += step.cardRequired;
  return std::max(0, wanted - item.count);
}

}  // namespace

Items::Items(GameServer& server, PlayerAccount& player)
    : server(server), player(player), kept(server.players.Load<Kept>(player.id, kFeature)) {
  auto& worn = player.profile.equippedItem;
  // A negative id becomes 0, the id that also replaces a lent dice when its time is over.
  for (int* id : {&worn.diceId, &worn.tokensId, &worn.frameId, &worn.themeId}) *id = std::max(0, *id);
  // Last, as it needs both kept and the ids corrected above. Each new Items thus starts without
  // expired loans.
  TakeBackWhatWasLent();
}

// --- What there is ---

const Items::Own* Items::OwnOf(EquipmentItemType kind, int id) const {
  // The pointer leads into kept.items and is good until Keep changes that list.
  auto found = std::ranges::find_if(kept.items, [&](auto& own) { return own.kind == kind && own.id == id; });
  return found == kept.items.end() ? nullptr : &*found;
}

EquipmentItemData Items::AsOwned(const EquipmentItemData& item, const Own& own) const {
  EquipmentItemData now = item;
  now.level = own.level;
  now.count = own.count;
  now.state = own.state;
  // The end is stored as a moment but told as the time left. It is at least 1, because 0 means
  // that the item isn't lent.
  now.exp = own.until ? std::max<int64_t>(1, own.until - server.Now()) : 0;
  // For videos the amount is what remains: 5 in the catalogue with 2 watched gives 3.
  if (now.currencyType == UpgradeCurrencyType::VIDEO) now.amount = std::max(0, item.amount - own.count);
  return now;
}

EquipmentItemData Items::Find(EquipmentItemType kind, int id) const {
  auto item = server.configuration.Items().Find(kind, id);
  if (!item) throw Refusal("there is no such item");
  const Own* own = OwnOf(kind, id);
  return own ? AsOwned(*item, *own) : *item;
}

bool Items::Has(EquipmentItemType kind, int id) const {
  // The catalogue is asked first because Find throws for an unknown item. A lent item counts as
  // the player's here.
  return server.configuration.Items().Find(kind, id) && Find(kind, id).state != LOCKED;
}

EquipmentData Items::Changed() const {
  EquipmentData changed;
  for (auto& own : kept.items) {
    if (!server.configuration.Items().Find(own.kind, own.id)) continue;  // it is no longer in the catalogue
    EquipmentItemData item = Find(own.kind, own.id);
    item.upgrades.clear();
    changed.GetEquipmentData(own.kind).push_back(std::move(item));
  }
  return changed;
}

void Items::Keep(EquipmentItemType kind, const EquipmentItemData& item) {
  // Replaces the old entry, so there is one for each kind and id.
  std::erase_if(kept.items, [&](auto& own) { return own.kind == kind && own.id == item.id; });
  // The reverse of AsOwned: time left becomes a moment again.
  int64_t until = item.exp ? server.Now() + item.exp : 0;
  kept.items.push_back({kind, item.id, item.level, item.count, item.state, until});
  server.players.Store(player.id, kFeature, kept);
  if (kind == EquipmentItemType::DICE && item.id == player.profile.equippedItem.diceId) TellPowers();
}

// --- Cards ---

std::vector<Items::Prize> Items::InChests(const Configuration& configuration, int64_t bet) {
  // Whoever plays for less than anybody gets what all get.
  auto isWonThere = [&](int lobby) { return lobby <= 0 || configuration.Bet(1, lobby) <= bet; };
  std::vector<Prize> prizes;
  for (auto kind : {EquipmentItemType::DICE, EquipmentItemType::FRAME, EquipmentItemType::TOKEN})
    for (auto& item : configuration.Items().GetEquipmentData(kind))
      if (item.ComesInCards() && isWonThere(item.lobbyId)) prizes.push_back({kind, item.id, item.card});
  return prizes;
}

std::vector<Items::Prize> Items::InChests(int64_t bet) const {
  return InChests(server.configuration, bet);
}

CardData Items::GiveCards(EquipmentItemType kind, int id, int count, int64_t bet) {
  EquipmentItemData item = Find(kind, id);
  // Cards beyond what the item can take are paid in coins below.
  int used = std::min(count, CardsWanted(item));
  item.count += used;
  bool isNew = IsToWin(item) && item.count >= item.cardRequired;
  if (isNew) {
    // Cards left over count towards the next level: 12 with 10 required leaves 2. Clearing exp
    // turns a lent item into the player's own.
    item.count -= item.cardRequired;
    item.state = UNLOCKED;
    item.exp = 0;
  }
  if (used) Keep(kind, item);

  CardData card;
  card.IT = CardItemType::Inventory;
  card.CT = item.card;
  card.INT = kind;
  card.IID = id;
  card.CR = count;
  card.CC = item.count;
  card.MCC = item.CardsForNext();
  card.L = item.level;
  card.ST = int(item.state);
  card.isNew = isNew;
  if (count > used) {
    // At a price of 0.01 bets, 5 spare cards and a bet of 1000 bring 50 coins.
    double bets = server.configuration.Prices().spareCards.at(size_t(item.card)) * (count - used);
    card.CU = {GACHA::CurrencyType::COIN, int(bets * double(bet)), count - used};
    Give(server, player, {.coins = card.CU->A}, "spare cards", {});
  }
  return card;
}

bool Items::NeedsCards(EquipmentItemType kind, int id) const {
  return CardsWanted(Find(kind, id)) > 0;
}

// --- What players do with them ---

void Items::Pay(UpgradeCurrencyType currency, int amount, const std::string& reason) {
  // Indexed by the currency's value, so the order must match the enum. VIDEO has no entry and is
  // refused first; a negative amount would pay the player.
  constexpr const char* refused[] = {"not_enough_coins", "not_enough_bricks", "not_enough_gems",
                                     "not_enough_energy"};
  if (currency == UpgradeCurrencyType::VIDEO || amount < 0) throw Refusal("this has no price");
  if (!server.players.Book(player, -AmountOf(int(currency), amount), reason))
    throw Refusal(refused[int(currency)]);
}

EquipmentItemData Items::Buy(EquipmentItemType kind, int id) {
  EquipmentItemData item = Find(kind, id);
  // A lent item is UNLOCKED and can't be bought until its time is over.
  if (item.state != LOCKED) throw Refusal("the player has it", Refusal::kOutdated);
  Pay(item.currencyType, item.amount, "item " + item.title);
  item.state = PURCHASED;
  Keep(kind, item);
  return item;
}

EquipmentItemData Items::WatchVideo(EquipmentItemType kind, int id, int seen) {
  EquipmentItemData item = Find(kind, id);
  if (item.currencyType != UpgradeCurrencyType::VIDEO) throw Refusal("no video brings it");
  // If the game saw 1 video and 2 are stored, this one was already counted and the item returns
  // unchanged. A negative seen skips the comparison.
  bool wasCounted = item.state != LOCKED || (seen >= 0 && seen < item.count);
  if (wasCounted) return item;
  ++item.count;
  // Find has already taken off the videos watched, so the last one brings the amount from 1 to 0.
  // Only the count is stored; the amount is worked out anew.
  if (--item.amount == 0) item.state = PURCHASED;
  Keep(kind, item);
  CountForGoals(server, player, GoalType::Video);
  return item;
}

EquipmentItemData Items::Upgrade(EquipmentItemType kind, int id, int seen) {
  EquipmentItemData item = Find(kind, id);
  // A repeat: the game saw level 2 and the item has 3, so nothing is paid again.
  if (seen >= 0 && seen < item.level) return item;
  if (IsToWin(item) || item.upgrades.empty() || item.IsMaxedOut())
    throw Refusal("this can't be made stronger");
  // Refers into the local copy, whose upgrades stay untouched until the end.
  const EquipmentUpgrade& next = *item.GetUpgrade(item.level + 1);
  if (item.count < next.cardRequired) throw Refusal("not_enough_cards");
  Pay(next.upgradeCurrency.currencyType, next.upgradeCurrency.amount, "upgrade of " + item.title);
  item.count -= next.cardRequired;
  ++item.level;
  Keep(kind, item);
  return item;
}

void Items::Wear(EquipmentItemType kind, int id) {
  if (kind == EquipmentItemType::EMOJI || !Has(kind, id)) throw Refusal("the player can't wear it");
  auto& profile = player.profile;
  auto& worn = profile.equippedItem;
  if (kind == EquipmentItemType::DICE) worn.diceId = id;
  // Frame and avatar also have fields of their own in the profile, which must agree with what is
  // worn.
  if (kind == EquipmentItemType::FRAME) worn.frameId = profile.currentFrame = id;
  if (kind == EquipmentItemType::TOKEN) worn.tokensId = id;
  if (kind == EquipmentItemType::THEME) worn.themeId = id;
  if (kind == EquipmentItemType::AVATAR) {
    worn.avatarId = profile.image = id;
    profile.pImg = std::to_string(id);
  }
  // Also saves the profile, so it is called for kinds without powers too.
  TellPowers();
}

void Items::TellPowers() {
  auto& worn = player.profile.equippedItem;
  bool hasDice = Has(EquipmentItemType::DICE, worn.diceId);
  // A dice that the player doesn't have gives no powers.
  worn.diceItemConfig = hasDice ? PowersOf(Find(EquipmentItemType::DICE, worn.diceId)) : DiceItemConfig();
  server.players.Save(player);
}

void Items::Lend(EquipmentItemType kind, int id, int64_t milliseconds) {
  EquipmentItemData item = Find(kind, id);
  if (!IsToWin(item)) return;
  item.state = UNLOCKED;
  // A duration, which Keep turns into an end. Lending again replaces the time left instead of
  // adding to it.
  item.exp = milliseconds;
  Keep(kind, item);
}

void Items::TakeBackWhatWasLent() {
  for (auto& own : kept.items) {
    if (!own.until || own.until > server.Now()) continue;
    // Level and cards stay, so what was gathered meanwhile still counts towards winning it.
    own.until = 0;
    own.state = LOCKED;
    server.players.Store(player.id, kFeature, kept);
    bool isWorn = own.kind == EquipmentItemType::DICE && own.id == player.profile.equippedItem.diceId;
    // Wear refuses what the player doesn't have, so dice 0 must be one that everybody has. It
    // leaves kept.items alone, which this loop depends on.
    if (isWorn) Wear(own.kind, 0);
  }
}

// --- What is worn ---

int64_t Items::With(Power power, int64_t amount) const {
  auto& powers = player.profile.equippedItem.diceItemConfig;
  const std::string* boosts[] = {&powers.coinBoost, &powers.xpBoost, &powers.raidBoost};
  // Boosts are whole percentages kept as text: 1000 with "15" gives 1150. The division cuts off,
  // so 50 with "1" stays 50.
  return amount + amount * std::atoi(boosts[int(power)]->c_str()) / 100;
}

DiceItemConfig Items::PowersOf(const EquipmentItemData& dice) {
  const EquipmentUpgrade* step = dice.GetUpgrade(dice.level);
  if (!step) return {};
  return {std::to_string(dice.level),
          std::to_string(step->coinBoost),
          std::to_string(step->xpBoost),
          std::to_string(step->raidBoost),
          step->xpBar,
          step->raidBar,
          step->coinsBar};
}
