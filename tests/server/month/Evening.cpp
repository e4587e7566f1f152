/*
 * Holds the server's books against each other and records how a player fares. Audit compares the
 * balances in the profile with the sums of the ledger, and counters in the profile or kept by the
 * resident with each other or with the number of ledger entries. Curve::Note adds one row per call
 * under the habit's name, and Curve::Print lays these rows out as a table, followed by the
 * ledger's totals by source. Note has to come first, as the rows are looked up with at(), which
 * throws for an unknown name.
 */
#include "tests/server/month/Evening.h"

#include <fmt/format.h>

#include "city/MapRecords.h"
#include "items/ItemRecords.h"

namespace {

// What carries a number or a name is one source, whichever it was.
constexpr const char* kSources = R"(
SELECT CASE WHEN reason LIKE 'building %' THEN 'building'
            WHEN reason GLOB 'business [0-9]*' THEN 'business'
            WHEN reason LIKE 'level %' THEN 'level'
            WHEN reason LIKE 'item %' THEN 'item'
            WHEN reason LIKE 'upgrade of %' THEN 'upgrade'
            ELSE reason END AS source,
       count(*), sum(coins), sum(gems), sum(bricks), sum(energies)
FROM ledger WHERE player = ? GROUP BY source ORDER BY sum(coins) DESC)";

// Of what has been booked for such reasons, each currency by that formula.
Balances Sum(GameServer& server, const Resident& who, const std::string& formula,
             const std::string& reasons) {
  // The formula is repeated for each currency: "sum({})" becomes "sum(coins), sum(gems)" and so
  // on, in the order of the fields of Balances. The formula and the reasons become part of the SQL
  // text, so they must be constants of the code; only the player's id is bound. An aggregate
  // without GROUP BY yields one row even if nothing matches, so [0] exists.
  std::string columns;
  for (const char* currency : {"coins", "gems", "bricks", "energies", "stars", "bStars"})
    columns += (columns.empty() ? "" : ", ") + fmt::format(fmt::runtime(formula), currency);
  auto sums = server.database.Ask("SELECT " + columns + " FROM ledger WHERE player = ? AND reason " + reasons,
                                  {who.id})[0];
  return {sums[0].Int(), sums[1].Int(), sums[2].Int(), sums[3].Int(), sums[4].Int(), sums[5].Int()};
}

// The reasons are the rest of a condition on the column, such as "= 'raid'".
int Count(GameServer& server, const Resident& who, const std::string& reasons) {
  return int(server.database
                 .Ask("SELECT count(*) FROM ledger WHERE player = ? AND reason " + reasons, {who.id})[0][0]
                 .Int());
}

int Levels(const MapUserData& city) {
  int levels = 0;
  for (auto& business : city.allBusinessUserData) levels += business.Levels();
  return levels;
}

std::string Short(int64_t number) {
  // 9999 stays as it is and 12345 becomes 12K; the rest is cut off, not rounded.
  return number < 10'000 ? std::to_string(number) : fmt::format("{}K", number / 1000);
}

}  // namespace

void Audit(GameServer& server, Resident& who) {
  auto own = who.Profile();
  Balances shown{own.coins, own.gems, own.bricks, own.energies, own.stars, own.bStars};
  // NOT NULL takes in every entry with a reason, so whatever a newcomer starts with must have been
  // booked as well. Compared as JSON, a mismatch shows all currencies at once.
  EXPECT_EQ(ToJson(shown), ToJson(Sum(server, who, "sum({})", "NOT NULL"))) << who.habit.name;
  // Each pair comes from two separate tallies. For the matches, ten bets of which one was given
  // back make nine.
  struct {
    const char* what;
    int64_t counted, booked;
  } counters[] = {
      {"matches", own.totalMatches, Count(server, who, "= 'bet'") - Count(server, who, "= 'bet given back'")},
      {"matches with a result", who.played, own.totalMatches},
      {"won matches", who.won, own.won2p + own.won4p},
      {"bricks in results", who.wonBricks, own.totalWonBricks},
      {"bricks from matches", own.totalWonBricks, Sum(server, who, "sum({})", "= 'match'").bricks},
      {"building levels", Levels(who.See<MapUserData>(MapPaths::FETCH_MAP_USER_DATA_API)),
       Count(server, who, "LIKE 'building %'")},
      {"businesses", own.bStars, Count(server, who, "GLOB 'business [0-9]*'")},
      {"raids", own.analytics.raid_done, Count(server, who, "= 'raid'")},
  };
  // EXPECT rather than ASSERT, so that one wrong counter doesn't hide the others.
  for (auto& [what, counted, booked] : counters)
    EXPECT_EQ(counted, booked) << what << " of " << who.habit.name;
}

void Curve::Note(int day, GameServer& server, Resident& who) {
  Row row{.day = day, .own = who.Profile()};
  // Entries of +100, -30 and +20 make 120 earned and 30 spent. Purchases with money are left out
  // of the earnings only.
  row.earned = Sum(server, who, "sum(max({}, 0))", "NOT LIKE 'bought %'");
  row.spent = Sum(server, who, "-sum(min({}, 0))", "NOT NULL");
  auto city = who.See<MapUserData>(MapPaths::FETCH_MAP_USER_DATA_API);
  // Without the :: this would find Curve's own Levels, which takes a Resident.
  row.levels = ::Levels(city);
  row.cities = city.curCitySequence - 1;
  row.bank = city.curBusinessSequence;
  // Counts the reasons that end in "chest", except the two named. Entries that took gems are left
  // out by the last condition.
  row.chests =
      Count(server, who, "LIKE '%chest' AND reason NOT IN ('goal chest', 'kill chest') AND gems >= 0");
  auto owned = who.See<EquipmentData>(NetworkConstant::GetUserInventory);
  // Goes by the numbers of the enum, so kinds must follow one another from 0, with EMOJI as the
  // last to be counted.
  for (int kind = 0; kind <= int(EquipmentItemType::EMOJI); ++kind)
    for (auto& item : owned.GetEquipmentData(EquipmentItemType(kind))) {
      // The item with id 0 isn't counted as one gained, but its level still counts among the
      // upgrades.
      row.items += item.state != EuipmentItemStatus::LOCKED && item.id != 0;
      row.upgrades += item.level;
    }
  rows[who.habit.name].push_back(std::move(row));
}

void Curve::Print(GameServer& server, const Resident& who) const {
  // The header and the rows share this format, so a new column has to be added to all three.
  constexpr const char* kRow =
      "{:>4} {:>6} {:>6} {:>5} {:>11} {:>13} {:>6} {:>6} {:>4} {:>5} {:>6} {:>5} {:>8}\n";
  fmt::print("\n{}, {} matches on each day of play, {} of {} won\n", who.habit.name,
             who.habit.looks * who.habit.matches, who.won, who.played);
  fmt::print(kRow, "day", "coins", "earned", "gems", "earned/spent", "bricks", "levels", "cities", "bank",
             "level", "chests", "items", "upgrades");
  // Earned coins are kept as totals, and the table shows each row's growth: totals of 500 and 800
  // print as 500 and 300. Gems and bricks are printed as totals.
  int64_t before = 0;
  for (auto& row : rows.at(who.habit.name))
    fmt::print(kRow, row.day, Short(row.own.coins),
               Short(row.earned.coins - std::exchange(before, row.earned.coins)), row.own.gems,
               Short(row.earned.gems) + "/" + Short(row.spent.gems),
               Short(row.earned.bricks) + "/" + Short(row.spent.bricks), row.levels, row.cities, row.bank,
               row.own.level, row.chests, row.items, row.upgrades);

  // The columns follow the order of the SELECT in kSources.
  constexpr const char* kSource = "{:<28} {:>5} {:>9} {:>6} {:>7} {:>6}\n";
  fmt::print(kSource, "in all, for", "times", "coins", "gems", "bricks", "energy");
  for (auto& sum : server.database.Ask(kSources, {who.id}))
    fmt::print(kSource, sum[0].Text(), sum[1].Int(), sum[2].Int(), sum[3].Int(), sum[4].Int(), sum[5].Int());
}
