#include "server/Raids.h"

#include <algorithm>

#include "app/eFTUEState.h"
#include "base/Cipher.h"
#include "base/Milliseconds.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Strangers.h"

namespace {

constexpr size_t kFewestToAvenge = 2, kMostToAvenge = 10;
constexpr int kLooksAt = 20;  // players, for one who is worth a raid
// Whoever stays away for longer has left.
constexpr int64_t kStaysAway = 14 * Milliseconds::kDay;
enum RaidType { OfStranger, OfPlayer, InRevenge };

// None for a made-up player, nor for one whose account has gone.
std::optional<PlayerAccount> RealPlayer(GameServer& server, const std::string& id) {
  auto player = server.players.Find(id);
  return player && player->state != ACCOUNT_STATE::DELETED ? player : std::nullopt;
}

UserProfile ProfileOf(const PlayerAccount& player) {
  auto& profile = player.profile;
  return {player.id, player.name, profile.image, profile.pImg, profile.level, profile.equippedItem};
}

// The tutorial's: always won, and at nobody's expense.
bool IsFirstRaid(const City& own) {
  return own.player.profile.ftueLevel == int(eFTUEState::RaidFTUEState);
}

// What a raid finds there. A rich neighbour is worth no more than a made-up one: raids help, they don't feed.
int LootAt(const City& neighbour, const City& own) {
  return int(std::min<int64_t>(neighbour.kept.balance, own.Special().bankData->capacity));
}

// Among few players always the same would be raided. So a bank is left alone until its owner has seen what
// was done to it, and for as long as made-up raiders would stay away.
bool Rests(const CityRecord& city, int64_t now, const Economy::Raids& prices) {
  int64_t pause = Milliseconds::kHour * prices.hoursBetween * prices.oneIn;
  return city.raidedAt > city.seenAt || now - city.raidedAt < pause;
}

// Anybody who still plays, so that not always the same are raided.
std::optional<RaidOpponentProfile> RealOpponent(City& own) {
  GameServer& server = own.server;
  Random random = server.Chance();
  auto others = server.database.Ask("SELECT player FROM sessions WHERE at > ? AND player != ?",
                                    {server.Now() - kStaysAway, own.player.id});
  for (int looks = 0; looks < kLooksAt && !others.empty(); ++looks) {
    std::swap(others[size_t(random.Below(int(others.size())))], others.back());
    auto player = server.players.Find(others.back()[0].Text());
    others.pop_back();
    if (!player || player->state == ACCOUNT_STATE::BLOCKED) continue;
    City city(server, *player, City::Visitor::Raider);
    bool isWorthIt = city.kept.hasBank && city.kept.balance * 4 >= city.Capacity() && city.kept.balance > 0;
    if (!isWorthIt || Rests(city.kept, server.Now(), server.configuration.Prices().raids)) continue;
    auto& profile = player->profile;
    return RaidOpponentProfile{player->id,    player->name,      profile.image,       profile.pImg,
                               profile.level, LootAt(city, own), profile.equippedItem};
  }
  return std::nullopt;
}

// Nobody whom the list of raiders shows already.
RaidOpponentProfile MadeUp(City& own) {
  Random random = own.server.Chance();
  const Stranger& who = AnyStranger(random, [&](auto& one) {
    auto isRaider = [&](auto& raid) { return raid.log.userProfile.name == one.name; };
    return std::ranges::any_of(own.kept.raids, isRaider) ||
           std::ranges::find(own.kept.offers, one.name, &RaidOpponentProfile::name) != own.kept.offers.end();
  });
  RaidOpponentProfile stranger;
  stranger._id = RandomId(24);
  stranger.name = who.name;
  stranger.image = who.face;
  stranger.pImg = std::to_string(stranger.image);
  stranger.level = std::max(1, own.player.profile.level + random.Below(5) - 2);
  stranger.bankBalance = own.StrangersBank();
  stranger.equippedItem =
      AnyOutfit(random, own.server.configuration, own.server.configuration.Bet(own.BankLevel()));
  return stranger;
}

// The raid itself; `balance` is what the bank held when the raider saw it.
RaidLauchData Raid(City& own, const std::string& target, const UserProfile& whom, int balance, int type) {
  GameServer& server = own.server;
  auto& prices = server.configuration.Prices().raids;
  RaidLauchData result;
  result.userProfile = whom;
  result.raidType = type;
  auto victim = RealPlayer(server, whom._id);
  // Who has emptied their bank since the raider saw it hears nothing of the raid, which brings what was seen.
  if (victim && balance > 0 && City(server, *victim, City::Visitor::Raider).kept.balance == 0) victim.reset();
  if (victim) {
    City city(server, *victim, City::Visitor::Raider);
    balance = LootAt(city, own);
    UserRaidLog raid;
    raid.raidTime = server.Now();
    raid._userId = own.player.id;
    raid.userProfile = ProfileOf(own.player);
    result.isRaidWin = city.kept.shields == 0;
    result.raidCoins = int(city.LetRaid(std::move(raid), 0, balance));
  } else {
    result.isRaidWin = IsFirstRaid(own) || server.Chance().Below(10) < prices.winsOfTen;
    result.raidCoins = balance * prices.percentWon / 100;
  }
  if (!result.isRaidWin) result.raidCoins = balance * prices.percentLost / 100;
  result.raidCoins = int(Items(server, own.player).With(Power::Raids, result.raidCoins));
  own.PayWithEnergy(1, eFTUEState::RaidFTUEState, "raid", {.coins = result.raidCoins});
  own.LeadOn(eFTUEState::RaidFTUEState, eFTUEState::PoliceHireState);
  auto& counts = own.player.profile.analytics;
  ++counts.raid_done;
  counts.revengeCount += type == InRevenge;
  result.revengeCount = counts.revengeCount;
  server.players.Save(own.player);
  own.kept.shotAt = target;
  own.kept.shot = result;
  own.Save();
  CountForGoals(server, own.player, GoalType::Raid);
  return result;
}

}  // namespace

// The first offer is the raid's own; those behind it fill the list of whom to avenge, so that looking at that
// never takes the first one away.
RaidOpponentProfile Raids::Offer(City& own) {
  if (!own.kept.hasShip) throw Refusal("there is no ship");
  auto opponent = IsFirstRaid(own) ? std::nullopt : RealOpponent(own);
  own.kept.offers = {opponent ? *opponent : MadeUp(own)};
  own.Save();
  return own.kept.offers[0];
}

std::vector<RaidRevengeData> Raids::Avengeable(City& own) {
  std::vector<RaidRevengeData> list;
  for (auto& raid : own.kept.raids) {
    if (raid.isAvenged || list.size() == kMostToAvenge) continue;
    auto& who = raid.log.userProfile;
    auto raider = RealPlayer(own.server, who._id);
    if (!raid.strangersBank && !raider) continue;
    int balance = raid.strangersBank;
    if (raider) balance = LootAt(City(own.server, *raider, City::Visitor::Raider), own);
    list.push_back(
        {raid.log._id, 1, 0, {who.image, who.pImg, who.level, who.name, who.equippedItem}, balance});
  }
  if (!own.kept.hasShip) return list;
  auto& offers = own.kept.offers;
  if (offers.empty()) Offer(own);
  for (size_t next = 1; list.size() < kFewestToAvenge; ++next) {
    if (next == offers.size()) offers.push_back(MadeUp(own));
    auto& other = offers[next];
    list.push_back({other._id,
                    0,
                    1,
                    {other.image, other.pImg, other.level, other.name, other.equippedItem},
                    other.bankBalance});
  }
  own.Save();
  return list;
}

RaidLauchData Raids::Launch(City& own, const std::string& target) {
  auto& offers = own.kept.offers;
  auto found = std::ranges::find(offers, target, &RaidOpponentProfile::_id);
  if (found == offers.end() && target == own.kept.shotAt) return own.kept.shot;
  if (found == offers.end()) throw Refusal("nobody offered that bank");
  RaidOpponentProfile whom = *found;
  offers.erase(found);
  bool isReal = RealPlayer(own.server, whom._id).has_value();
  return Raid(own, target, {whom._id, whom.name, whom.image, whom.pImg, whom.level, whom.equippedItem},
              whom.bankBalance, isReal ? OfPlayer : OfStranger);
}

RaidLauchData Raids::Revenge(City& own, const std::string& raid) {
  auto found =
      std::ranges::find_if(own.kept.raids, [&](auto& r) { return r.log._id == raid && !r.isAvenged; });
  if (found == own.kept.raids.end() && raid == own.kept.shotAt) return own.kept.shot;
  if (found == own.kept.raids.end()) throw Refusal("there is nothing to avenge");
  auto& raider = found->log.userProfile;
  if (!found->strangersBank && !RealPlayer(own.server, raider._id)) throw Refusal("that bank has gone");
  found->isAvenged = true;
  return Raid(own, raid, raider, found->strangersBank, InRevenge);
}
