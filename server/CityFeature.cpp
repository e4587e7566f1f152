/*
 * Answers the game's requests about the city, its bank, raids and milestones. Routes that act on
 * the player's own city go through InCity, which builds a City for that call, runs the action and
 * turns its result into the answer. Milestones follow one path: a list is made from the
 * configuration, Show marks what was already paid, and Claim pays from a list made the same way.
 * Both rely on the booking text from Make, which Show looks up and Claim hands to Give.
 */
#include <algorithm>

#include "city/StarMilestoneClaim.h"
#include "net/Currencies.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Raids.h"
#include "server/Rewards.h"

// The city, its bank, the raids and what stars bring.

namespace {

// For what is done in the own city. What the balances become is booked before the answer leaves.
template <class F>
CallHandler InCity(F act) {
  // The action is captured by value, because the handler is called after InCity has returned.
  return [act](Call& call) -> Json {
    City city(call.server, call.player);
    // ToTree can't take the result of a void action, so the branch has to be chosen at compile
    // time. Such actions answer with an empty tree.
    if constexpr (std::is_void_v<decltype(act(city, call))>) {
      act(city, call);
      return {};
    } else {
      return ToTree(act(city, call));
    }
  };
}

Json NewerMap(Call& call) {
  auto& map = call.server.configuration.Map();
  // Only the leading number of the game's version counts: "12.3" is read as 12, and text without a
  // number as 0. An equal version is refused as well, so a map goes out only when its version is
  // higher.
  if (map.version <= std::atoi(call.Body<MapVersion>().version.c_str()))
    throw Refusal("it is up to date", 404);
  return ToTree(map);
}

CollectedBank Collect(City& city, Call&) {
  return city.Collect();
}

// --- Raids that others made ---

UserRaidLogData Suffered(City& city, Call&) {
  UserRaidLogData logs;
  for (auto& raid : city.kept.raids) logs.userRaidLogs.push_back(raid.log);
  return logs;
}

CRaidUserProfile Seen(const std::string& name, int image, const std::string& pImg, int level) {
  // The fields are filled by position, in another order than the parameters: the image first, as
  // text, and the name last.
  return {std::to_string(image), pImg, level, name};
}

CRaidData LastSummary(City& city, Call& call) {
  // The second check is needed even when a raid is marked unread, since raids[0] below must exist.
  if (city.kept.unreadRaid.empty() || city.kept.raids.empty()) throw Refusal("nothing new");
  auto& raid = city.kept.raids[0].log;
  auto& raider = raid.userProfile;
  auto& own = call.player.profile;
  // The raider comes from the log, but the player's own side is taken from the profile as it is
  // now, not as it was during the raid.
  return {Seen(raider.name, raider.image, raider.pImg, raider.level),
          Seen(call.player.name, own.image, own.pImg, own.level),
          raid.isRaidWin,
          raid.createdAt,
          raid.raidTime,
          raid._id,
          raid._userId,
          raid._raidUserId,
          raid.raidCoins};
}

// The game also sends it after the player's own raid. Then it has no id, and there is nothing to do.
void ReadSummary(City& city, Call& call) {
  std::string raid = call.Body<CReadRaidSummaryData>().raidId;
  // An id other than the unread one is ignored, so a late message about an older raid can't clear
  // the mark of a newer one.
  if (raid.empty() || raid != city.kept.unreadRaid) return;
  city.kept.unreadRaid.clear();
  // The unread mark belongs to the city and the popup flag to the profile. Each is saved on its
  // own, and leaving out one save would lose that half.
  city.Save();
  call.player.profile.raidPopup = false;  // no news on another phone either
  call.server.players.Save(call.player);
}

Json SeeRaids(Call& call) {
  // Only the popup is put out here. The unread raid stays marked, so LastSummary still tells of it
  // until ReadSummary clears it.
  call.player.profile.raidPopup = false;
  call.server.players.Save(call.player);
  return {};
}

// --- Milestones ---

// A reward of one currency, and what it is called once it was paid.
struct Prize {
  StarMilestoneRewards shown;
  // This is the key under which a payment is booked. Other wording would make prizes that were
  // already paid look unclaimed.
  std::string once;
};

struct Milestone {
  int stars = 0;
  std::vector<Prize> prizes;
};

// Currencies without an amount get no prize, and the position among the remaining ones is the
// index that Claim expects. With 100 coins, no gems and 5 energies, index 0 is the coins and index
// 1 the energies. Reordering the currencies would change what an index pays.
Milestone Make(const std::string& kind, int stars, const Balances& worth) {
  Milestone milestone{stars, {}};
  using enum GACHA::CurrencyType;
  for (auto& [currency, count] :
       {std::pair(COIN, worth.coins), {GEMS, worth.gems}, {ENERGY, worth.energies}, {BRICKS, worth.bricks}}) {
    std::string type = WordOf(currency);
    if (count > 0)
      milestone.prizes.push_back(
          {{kind, type, int(count), false}, kind + " " + std::to_string(stars) + " " + type});
  }
  return milestone;
}

// One that is reached pays in the bets of that day; the others show today's.
std::vector<Milestone> StarMilestones(City& city) {
  std::vector<Milestone> all;
  auto& configuration = city.server.configuration;
  for (auto& stars : configuration.Prices().stars) {
    // Before the push, all.size() is the index of the milestone being made. With three kept bets
    // the first three use theirs, and the fourth uses the bet of the current bank level.
    int64_t bet = all.size() < city.kept.milestoneBets.size() ? city.kept.milestoneBets[all.size()]
                                                              : configuration.Bet(city.BankLevel());
    // The factor 1 keeps the bricks as configured; here they don't grow with the bank.
    all.push_back(Make("star", stars.starLevel, Configuration::Worth(stars, bet, 1)));
  }
  return all;
}

std::vector<Milestone> BusinessMilestones(City& city) {
  std::vector<Milestone> all;
  // These amounts are paid as configured, whatever the player's bet is.
  for (auto& reward : city.server.configuration.Values().businessRewards.complitionRewards)
    all.push_back(
        Make("business", reward.starCount, {reward.coins, reward.gems, reward.bricks, reward.energy}));
  return all;
}

// The list is a template argument, so that each Show<...> is a plain function of a city and a
// call, as InCity needs it.
template <std::vector<Milestone> (*list)(City&)>
std::vector<StarMilestoneData> Show(City& city, Call& call) {
  std::vector<StarMilestoneData> shown;
  for (auto& milestone : list(city)) {
    auto& rewards = shown.emplace_back(StarMilestoneData{milestone.stars, {}}).rewards;
    for (auto& prize : milestone.prizes) {
      rewards.push_back(prize.shown);
      // Whether a prize was claimed isn't kept in the list but looked up among the player's
      // bookings at each request.
      rewards.back().claimed = call.server.players.WasBooked(call.player, prize.once);
    }
  }
  return shown;
}

// Without an index all of a business is paid.
StarMilestoneClaimData Claim(City& city, Call& call) {
  auto claim = call.Body<CCliamStarData>();
  bool isBusiness = claim.isBusinessCompleted == "1", isAll = claim.index.empty() || claim.index == "-1";
  auto all = isBusiness ? BusinessMilestones(city) : StarMilestones(city);
  auto found = std::ranges::find(all, std::atoi(claim.stars.c_str()), &Milestone::stars);
  int reached = isBusiness ? call.player.profile.bStars : call.player.profile.stars;
  // The check for the end must come first, as the next one reads the milestone. A star milestone
  // without an index is refused here too: its prizes are claimed one at a time.
  if (found == all.end() || found->stars > reached || (isAll && !isBusiness))
    throw Refusal("this milestone isn't reached");
  std::optional<StarMilestoneRewards> granted;
  for (size_t i = 0; i < found->prizes.size(); ++i) {
    auto& [shown, once] = found->prizes[i];
    // The index is compared as text, so "01" or a number past the last prize matches nothing and
    // ends in the refusal below.
    if (!isAll && std::to_string(i) != claim.index) continue;
    // Give stands before the check of granted, so that every chosen prize is paid and not just the
    // first. The answer has room for one, and names the first that was paid.
    if (Give(call.server, call.player, AmountOf(shown.type, shown.count), shown.categories + " milestone",
             once) &&
        !granted)
      granted = shown;
  }
  if (!granted) throw Refusal("there is nothing to claim");
  granted->claimed = true;
  return {*granted};
}

}  // namespace

Feature CityFeature(GameServer&) {
  auto hire = [](int count) {
    return InCity(
        [count](City& city, Call& call) { city.HireShields(count, call.Body<BankSeen>().currentShield); });
  };
  constexpr int kAllThatFit = 100;
  // NewerMap is open to anyone and not wrapped in InCity, since it reads only the configuration
  // and the request, and no player.
  return {{
              {"POST", MapPaths::FETCH_MAP_DATA_API, NewerMap, Asker::Anyone},
              {"GET", MapPaths::FETCH_MAP_USER_DATA_API, InCity([](City& c, Call&) { return c.Progress(); })},
              {"PUT", MapPaths::UPGRADE_BUILDING_API, InCity([](City& c, Call& call) {
                 return c.Build(call.places.at(0), call.Body<BuildingSeen>().curLevel);
               })},
              {"POST", MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API,
               InCity([](City& c, Call&) { return c.Special(); })},
              {"POST", MapPaths::BUILD_SPECIAL_BUSINESS_API,
               InCity([](City& c, Call& call) { c.Unlock(call.Body<SpecialBusinessSlug>().slug); })},
              {"PUT", NetworkConstant::metaBankClaimCoins, InCity(Collect)},
              {"PUT", NetworkConstant::metaRepairBank, InCity([](City& c, Call& call) {
                 c.Repair();
                 // The coins are read after the repair, so that the answer has the balance it
                 // left.
                 return RepairResponse{call.player.profile.coins};
               })},
              {"PUT", NetworkConstant::metaUpgradePoliceShield, hire(1)},
              {"PUT", NetworkConstant::metaUpgradeMaxPoliceShield, hire(kAllThatFit)},

              {"GET", NetworkConstant::raidfetch, InCity([](City& c, Call&) { return Raids::Offer(c); })},
              {"PUT", NetworkConstant::raidlaunch,
               InCity([](City& c, Call& call) { return Raids::Launch(c, call.Body<RaidLaunch>()._raidId); })},
              {"PUT", NetworkConstant::raidrevenge, InCity([](City& c, Call& call) {
                 return Raids::Revenge(c, call.Body<RaidRevenge>().revengeId);
               })},
              {"GET", NetworkConstant::raidrevengelist,
               InCity([](City& c, Call&) { return Raids::Avengeable(c); })},
              {"GET", NetworkConstant::metaRaidLog, InCity(Suffered)},
              {"GET", NetworkConstant::metaLastRaidSummary, InCity(LastSummary)},
              {"POST", NetworkConstant::metaReadRaidSummary, InCity(ReadSummary)},
              {"GET", NetworkConstant::metaRaidLogPopUp, SeeRaids},

              {"GET", NetworkConstant::StarMilestone, InCity(Show<StarMilestones>)},
              {"GET", NetworkConstant::businessstarmilestonedata, InCity(Show<BusinessMilestones>)},
              {"POST", NetworkConstant::ClaimStarRewards, InCity(Claim)},
          },
          {},
          {}};
}
