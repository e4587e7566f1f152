/*
 * Runs a player's city: its buildings, the bank that fills by the hour, the shields and raids, and
 * the tutorial steps these complete. Making a City loads the record, may let raiders come if the
 * owner was away, and credits the bank up to now, so that the methods start from a current
 * balance. The number of the business being built is also the bank's level, on which earnings,
 * capacity and bets depend; hours already passed must be credited before it changes. Prices are
 * booked before the record is altered, so a refusal leaves it as it was, and Save writes it back
 * whole.
 */
#include "server/City.h"

#include <algorithm>
#include <cmath>

#include "app/eFTUEState.h"
#include "base/Cipher.h"
#include "base/DateTime.h"
#include "server/ChestOpening.h"
#include "server/DailyGoals.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Rewards.h"
#include "server/SetRight.h"
#include "server/Strangers.h"

namespace {

using Milliseconds::kHour;
// Ten minutes. Requests closer together belong to one visit and don't move seenAt, which can
// therefore lag behind by that much.
constexpr int64_t kLooksAway = kHour / 6;
constexpr size_t kRemembered = 20;  // raids
constexpr int kMostRaidersAtOnce = 3;
constexpr const char* kFeature = "city";

}  // namespace

City::City(GameServer& server, PlayerAccount& player, Visitor visitor)
    : server(server), player(player), random(server.Chance()) {
  kept = server.players.Load<CityRecord>(player.id, kFeature);
  if (SetRight(server.Now(), kept.later, kept.countedAt, kept.seenAt, kept.raidedAt)) Save();
  if (visitor == Visitor::Owner && server.Now() - kept.seenAt > kLooksAway) {
    // Must come before seenAt is moved, from which the absence is measured, and before the bank is
    // credited up to now, since each raid finds only what was earned by its own moment.
    LetRaidersCome();
    kept.seenAt = server.Now();
    Save();
  }
  // Not stored by itself: if nothing else is saved, the next City works out the same hours again
  // from the stored countedAt.
  EarnUntil(server.Now());
}

void City::Save() {
  FixMilestones();
  server.players.Store(player.id, kFeature, kept);
}

// --- Building ---

const CityData* City::CityOf(int business) const {
  for (auto& city : server.configuration.Map().cities)
    if (std::ranges::find(city.businesses, business, &BusinessData::sequence) != city.businesses.end())
      return &city;
  // The player's business is past the last one: everything is built.
  return nullptr;
}

// The price rises by the same amount with each level, and businesses beyond the table pay its last
// entry. With 10, 20 and 30 in it, business 5 at level 2 costs 3 * 30 = 90 bricks. Businesses
// count from 1; a 0 would index before the table.
int City::PriceOf(int business, int level) const {
  auto& prices = server.configuration.Prices().city.bricksPerLevel;
  if (level >= kTopLevel || prices.empty()) return 0;
  return (level + 1) * prices[std::min(size_t(business), prices.size()) - 1];
}

// Only the current business has stored levels. The rest follows from its number: earlier
// businesses are at the top level, later ones at 0.
MapUserData City::Progress() const {
  MapUserData progress;
  auto& cities = server.configuration.Map().cities;
  const CityData* current = CityOf(kept.business);
  progress.curCitySequence = current ? current->sequence : int(cities.size()) + 1;
  progress.curBusinessSequence = kept.business;
  progress.lastBuilt = kept.lastBuilt;
  for (auto& city : cities)
    for (auto& business : city.businesses) {
      // Adds 1 for each finished business of the current city.
      progress.businessProgressForCurCity += &city == current && business.sequence < kept.business;
      BusinessUserData& own = progress.allBusinessUserData.emplace_back();
      own.sequence = business.sequence;
      for (size_t i = 0; i < business.buildings.size(); ++i) {
        int level = business.sequence < kept.business ? kTopLevel : 0;
        // The list is empty when a business has just begun, so buildings without an entry count as
        // level 0.
        if (business.sequence == kept.business && i < kept.levels.size()) level = kept.levels[i];
        int sequence = business.buildings[i].sequence;
        own.allBuildingUserData.push_back({std::to_string(business.sequence) + "-" + std::to_string(sequence),
                                           level, sequence, PriceOf(business.sequence, level)});
      }
    }
  return progress;
}

// The player's other phone was quicker.
void City::RefuseIfOutdated(std::optional<int> seen, int now) {
  if (seen && *seen != now) throw Refusal("this has changed", Refusal::kOutdated);
}

UpgradeBuildingResponse City::Build(const std::string& building, std::optional<int> seen) {
  UpgradeBuildingResponse answer;
  MapUserData progress = Progress();
  // Checked first and for buildings of any business, so that a request overtaken by another phone
  // is answered as outdated, even if that phone has finished the business meanwhile.
  if (auto known = progress.FindBuilding(building)) RefuseIfOutdated(seen, known->curLevel);
  const BusinessUserData* business = progress.FindBusinessUserData(kept.business);
  if (!business) throw Refusal("everything is built");
  auto& all = business->allBuildingUserData;
  auto found = std::ranges::find(all, building, &BuildingUserData::_id);
  if (found == all.end() || found->curLevel >= kTopLevel) throw Refusal("this can't be built now");
  if (!server.players.Book(player, {.bricks = -found->bricksRequired, .stars = 1}, "building " + building))
    throw Refusal("not_enough_bricks");
  // Gives a new business its zeros. The levels stand in the order of the buildings in Progress,
  // which makes the position found there the index here.
  kept.levels.resize(all.size());
  ++kept.levels[size_t(found - all.begin())];
  // This may clear the levels and move on to the next business, so neither the levels nor the
  // position may be used afterwards.
  if (std::ranges::all_of(kept.levels, [](int level) { return level >= kTopLevel; })) FinishBusiness(answer);
  kept.lastBuilt = answer;
  LeadOn(eFTUEState::BuildFirstBuilding, eFTUEState::BuildFirstBuildingComplete);
  Save();
  CountForGoals(server, player, GoalType::Build);
  return answer;
}

void City::FinishBusiness(UpgradeBuildingResponse& answer) {
  // Looked up before the number goes up; afterwards it would be the next city, or null after the
  // last.
  const CityData* city = CityOf(kept.business);
  bool isCityDone = kept.business == city->businesses.back().sequence;
  std::string name = "business " + std::to_string(kept.business);
  EarnUntil(server.Now());  // what was earned before the bank grows
  ++kept.business;
  kept.levels.clear();
  server.players.Book(player, {.stars = 1, .bStars = 1}, name, name);
  if (!isCityDone) return;
  // The new business counts already: a city that ends with business 4 pays its chest at bank level
  // 5.
  int64_t bet = server.configuration.Bet(BankLevel());
  auto chest = Promise(server.configuration, server.configuration.Prices().city.finished, bet, BankLevel());
  answer.areaCompRew = OpenChest(server, player, chest, bet, "city");
  answer.areaCompRew.CID = city->slug;
  LeadOn(eFTUEState::BuildFirstBuildingComplete, eFTUEState::BuiltFirstAreaComplete);
}

void City::Unlock(const std::string& slug) {
  bool isBank = slug == "bank";
  if (!isBank && slug != "pirate_ship") throw Refusal("there is no such building");
  bool& isBuilt = isBank ? kept.hasBank : kept.hasShip;
  if (isBuilt) return;  // asked twice, paid once
  auto& start = server.configuration.Values().start;
  int price = isBank ? start.buildBankBricks : start.buildShipBricks;
  if (!server.players.Book(player, {.bricks = -price}, slug, slug)) throw Refusal("not_enough_bricks");
  isBuilt = true;
  if (isBank) {
    // Earning starts now. From a countedAt of 0 the next visit would credit all hours since then
    // and fill the bank at once.
    kept.countedAt = server.Now();
    GiveFirstCoins(server, player);
  }
  // Newcomers are to see at once what a bank is for.
  if (isBank && player.profile.ftueLevel == int(eFTUEState::BuildBankState)) kept.balance = Capacity();
  if (isBank) LeadOn(eFTUEState::BuildBankState, eFTUEState::BankCollectState);
  Save();
}

// --- The bank ---

int64_t City::PerHour(int level) const {
  // Level 1 earns the plain rate, as growth to the power of 0 is 1. With 100 coins and a growth of
  // 1.5, level 3 earns 225.
  auto& bank = server.configuration.Prices().bank;
  return std::llround(bank.coinsPerHour * std::pow(bank.growth, level - 1));
}

int64_t City::Capacity() const {
  int64_t undamaged = PerHour(BankLevel()) * server.configuration.Prices().bank.hours;
  // The loss is rounded down: of 999 at 30 percent damage, 299 are lost and 700 fit.
  return undamaged - undamaged * kept.damage / 100;  // rounded as BankData::Lost
}

void City::EarnUntil(int64_t moment) {
  if (!kept.hasBank || moment <= kept.countedAt) return;
  int64_t hours = (moment - kept.countedAt) / kHour;
  // Moves on by whole hours only, so the rest isn't lost: after 2 hours and 40 minutes, two are
  // credited and 40 minutes stay towards the third. Hours that find the bank full are used up too.
  kept.countedAt += hours * kHour;
  // Damage can push the capacity below what is already inside. The balance then stays as it is and
  // just doesn't grow.
  int64_t room = std::max<int64_t>(0, Capacity() - kept.balance);
  kept.balance += std::min(room, hours * PerHour(BankLevel()));
}

AllSpecialBusinessData City::Special() const {
  auto& prices = server.configuration.Prices();
  int level = kept.hasBank ? BankLevel() : 1, next = level + 1;
  BankData bank;
  bank._id = "bank";
  bank.isBuilt = kept.hasBank;
  bank.level = level;
  bank.perHrEarn = int(PerHour(level));
  bank.nextPerHrEarn = int(PerHour(next));
  // Shown without the damage, which is sent as a percentage of its own; Capacity is what takes it
  // off.
  bank.capacity = bank.perHrEarn * prices.bank.hours;
  bank.nextCapacity = bank.nextPerHrEarn * prices.bank.hours;
  bank.balance = int(kept.balance);
  bank.currentShield = kept.shields;
  bank.maxShield = prices.bank.shields;
  bank.damagePercentage = kept.damage;
  // The first one is free: it must be possible.
  if (player.profile.ftueLevel != int(eFTUEState::BankRepairState))
    bank.repairCoin = int(int64_t(bank.perHrEarn) * kept.damage / std::max(1, prices.raids.damage));
  // Counts from the last credited hour, so collecting doesn't start the wait anew.
  bank.nextCollectTime = kept.hasBank ? Milliseconds::InSeconds(kept.countedAt + kHour - server.Now()) : 0;
  return {bank, ShipData{"pirate_ship", kept.hasShip}};
}

void City::PayWithEnergy(int count, eFTUEState freeIn, const std::string& reason, Balances gift) {
  gift.stars += count;
  // One energy is left out for the free try. For a count of 3 that books 3 stars and takes 2
  // energies; outside that step, or if that booking is turned down, the third is added and the
  // full price is booked.
  gift.energies -= count - 1;
  bool isStep = player.profile.ftueLevel == int(freeIn);
  if (isStep && server.players.Book(player, gift, reason, "tutorial " + reason)) return;
  --gift.energies;
  if (!server.players.Book(player, gift, reason)) throw Refusal("not_enough_energy");
}

CollectedBank City::Collect() {
  if (kept.balance < 1) throw Refusal("the bank is empty");
  // The player's items have a say in the sum, so what is booked and answered is this result and
  // not the bare balance.
  CollectedBank collected{Items(server, player).With(Power::Coins, kept.balance)};
  PayWithEnergy(1, eFTUEState::BankCollectState, "bank", {.coins = collected.coins});
  kept.balance = 0;
  LeadOn(eFTUEState::BankCollectState, eFTUEState::SecondLudoFtue);
  Save();
  CountForGoals(server, player, GoalType::Bank);
  return collected;
}

void City::HireShields(int count, std::optional<int> seen) {
  RefuseIfOutdated(seen, kept.shields);
  int free = server.configuration.Prices().bank.shields - kept.shields;
  // Cut to the room there is: 5 wanted with 1 of 3 in place hires and charges 2.
  count = std::min(count, free);
  if (!kept.hasBank || count < 1) throw Refusal("there is nothing to guard");
  PayWithEnergy(count, eFTUEState::PoliceHireState, "police");
  LeadOn(eFTUEState::PoliceHireState, eFTUEState::BuildFirstBuilding);
  kept.shields += count;
  Save();
  CountForGoals(server, player, GoalType::Police, count);
}

bool City::TakeShield() {
  if (kept.shields >= server.configuration.Prices().bank.shields) return false;
  ++kept.shields;
  Save();
  return true;
}

void City::Repair() {
  if (kept.damage == 0) throw Refusal("nothing is broken");
  // Charges the very price that Special shows: an hour's earnings for each raid's worth of damage.
  // At 400 an hour and 20 percent a raid, 60 percent costs 1200.
  int price = Special().bankData->repairCoin;
  if (!server.players.Book(player, {.coins = -price}, "repair")) throw Refusal("not_enough_coins");
  kept.damage = 0;
  LeadOn(eFTUEState::BankRepairState, eFTUEState::allFTUECompleted);
  Save();
}

// --- Raiders ---

int64_t City::LetRaid(UserRaidLog raid, int strangersBank, int64_t most) {
  auto& prices = server.configuration.Prices().raids;
  // Credits the bank up to the raid, not up to now. EarnUntil doesn't go back, so several raids
  // must be entered from the oldest on.
  EarnUntil(raid.raidTime);
  raid.isRaidWin = kept.shields == 0;
  // The share is taken of the smaller sum: with 5000 in the bank, a `most` of 2000 and 25 percent,
  // 500 go. A raid that is kept out takes nothing.
  raid.raidCoins = raid.isRaidWin ? int(std::min(kept.balance, most) * prices.percentWon / 100) : 0;
  raid._id = RandomId(24);
  raid._raidUserId = player.id;
  raid.createdAt = ToIso(raid.raidTime);
  auto& counts = player.profile.analytics;
  if (raid.isRaidWin) {
    kept.balance -= raid.raidCoins;
    kept.damage = std::min(prices.mostDamage, kept.damage + prices.damage);
    if (auto step = eFTUEState(player.profile.ftueLevel); IsFree(step))
      LeadOn(step, eFTUEState::BankRepairState);
    ++counts.got_raided;
  } else {
    // There is at least one here, since a raid without shields is won; each raid that is kept out
    // uses one up.
    --kept.shields;
    ++counts.police_saved;
  }
  kept.raidedAt = raid.raidTime;
  kept.unreadRaid = raid._id;
  player.profile.raidPopup = true;
  // Read before the raid is moved into the list below.
  int64_t taken = raid.raidCoins;
  kept.raids.insert(kept.raids.begin(), SufferedRaid{std::move(raid), strangersBank, false});
  if (kept.raids.size() > kRemembered) kept.raids.resize(kRemembered);
  // The popup and the counts are in the player's profile, which is stored apart from the city.
  server.players.Save(player);
  Save();
  return taken;
}

int City::StrangersBank() {
  // Reckoned from this player's own level and without their damage, so a made-up bank is of
  // similar size. At 10000 and a roll of 40 it holds 4000.
  int64_t full = PerHour(BankLevel()) * server.configuration.Prices().bank.hours;
  return int(full * random.Between(server.configuration.Prices().raids.emptiest, 100) / 100);
}

// Somebody who stays away long enough may have had visitors.
void City::LetRaidersCome() {
  auto& prices = server.configuration.Prices().raids;
  int64_t between = prices.hoursBetween * kHour;
  // A seenAt of 0 means there was no earlier visit to measure from, and an interval of 0 would be
  // divided by below.
  if (!kept.hasBank || !kept.seenAt || between <= 0) return;
  // Away for 50 hours with 8 between raids makes 6 chances, cut to 3.
  int64_t now = server.Now(), times = std::min<int64_t>(kMostRaidersAtOnce, (now - kept.seenAt) / between);
  // Counts down so that the oldest raid comes first, as LetRaid needs it.
  for (int64_t i = times; i > 0; --i) {
    if (random.Below(prices.oneIn) != 0) continue;
    UserRaidLog raid;
    // Each raid falls into an interval of its own, counted back from now: with 8 hours between, i
    // = 3 lies from 24 to 16 hours ago.
    raid.raidTime = now - i * between + random.Below(int(between));
    raid._userId = raid.userProfile._id = RandomId(24);
    // Prefers a face whose name isn't among the remembered raids.
    const Stranger& raider = AnyStranger(random, [this](auto& one) {
      return std::ranges::any_of(kept.raids,
                                 [&](auto& last) { return last.log.userProfile.name == one.name; });
    });
    raid.userProfile.name = raider.name;
    raid.userProfile.image = raider.face;
    raid.userProfile.pImg = std::to_string(raid.userProfile.image);
    raid.userProfile.level = std::max(1, player.profile.level + random.Below(5) - 2);
    raid.userProfile.equippedItem =
        AnyOutfit(random, server.configuration, server.configuration.Bet(BankLevel()));
    LetRaid(raid, StrangersBank());
  }
}

void City::LeadOn(eFTUEState step, eFTUEState next) {
  // Does nothing in any other step, so callers can report an action whenever it happens.
  if (player.profile.ftueLevel != int(step)) return;
  // What has happened before, or can't be done any more, is passed over.
  if (next == eFTUEState::PoliceHireState && kept.shields >= server.configuration.Prices().bank.shields)
    next = eFTUEState::BuildFirstBuilding;
  // With the bricks of the first match some have built already, and have none left.
  bool hasBuilt = kept.business > 1 || std::ranges::any_of(kept.levels, [](int level) { return level > 0; });
  // The checks build on each other: full shields turn the police step into the building step,
  // which is passed over here in turn if something is built.
  if (next == eFTUEState::BuildFirstBuilding && hasBuilt) next = eFTUEState::BuildFirstBuildingComplete;
  if (IsFree(next) && kept.damage > 0) next = eFTUEState::BankRepairState;
  player.profile.ftueLevel = int(next);
  server.players.Save(player);
  if (next != eFTUEState::RaidFTUEState) return;
  kept.hasShip = true;  // at no price: there they learn what it is for
  Save();
}

// --- Star milestones ---

void City::FixMilestones() {
  auto& stars = server.configuration.Prices().stars;
  // The number of bets kept is the number of milestones reached, so the table must rise by
  // starLevel. If the stars pass two at once, both get the bet of the present bank level; later
  // levels don't change it.
  while (kept.milestoneBets.size() < stars.size() &&
         stars[kept.milestoneBets.size()].starLevel <= player.profile.stars)
    kept.milestoneBets.push_back(int(server.configuration.Bet(BankLevel())));
}
