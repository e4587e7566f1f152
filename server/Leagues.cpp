#include "server/Leagues.h"

#include <algorithm>
#include <cmath>

#include "base/Milliseconds.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "server/Strangers.h"

namespace {

using Milliseconds::kDay, Milliseconds::kHour, Milliseconds::kWeek;
constexpr int64_t kFirstMonday = 4 * kDay;  // since 1970

// How the made-up players play: the keenest of the lowest league wins so often in a week, and with each badge
// all of them win more often and play for more.
constexpr double kMostWins = 30, kKeener = 1.2;
constexpr int kLeastBricks = 3, kBricksVary = 3, kMoreBricks = 2;

}  // namespace

Leagues::Season::Season(int64_t now, int64_t pause)
    : number((now - kFirstMonday) / kWeek),
      begins(number * kWeek + kFirstMonday),
      ends(begins + kWeek - pause),
      next(begins + kWeek) {}

Leagues::Leagues(GameServer& server, PlayerAccount& player)
    : server(server),
      player(player),
      season(server.Now(), server.configuration.Prices().league.hoursBetween * kHour) {
  Read();
  LeaveFuture();
}

bool Leagues::IsRunning() const {
  return server.Now() < season.ends;
}

// While the clock was ahead the player may have entered seasons that are still to come. They leave those, to
// enter them again in their time, and what they have won there counts for this one.
void Leagues::LeaveFuture() {
  const std::vector<Json> later = {player.id, season.number};
  auto score =
      server.database.Ask("SELECT sum(score) FROM league WHERE player = ? AND season > ?", later)[0][0];
  if (score.IsNull()) return;
  server.database.Change("DELETE FROM league WHERE player = ? AND season > ?", later);
  Count(int(score.Int()));
}

void Leagues::Read() {
  entries.clear();
  for (auto& row : server.database.Ask("SELECT season, badge, bucket, score, bet, rank FROM league "
                                       "WHERE player = ? AND season <= ? ORDER BY season DESC",
                                       {player.id, season.number}))
    entries.push_back({row[0].Int(), LeagueBadge(row[1].Int()), int(row[2].Int()), int(row[3].Int()),
                       row[4].Int(), int(row[5].Int())});
  for (auto& entry : entries) {
    // One that was ranked while the clock was ahead goes on.
    int rank = !IsOver(entry) ? 0 : entry.rank ? entry.rank : Self(Group(entry)).rank;
    if (std::exchange(entry.rank, rank) == rank) continue;
    server.database.Change("UPDATE league SET rank = ? WHERE player = ? AND season = ?",
                           {entry.rank, player.id, entry.season});
  }
}

const Leagues::Entry* Leagues::LastEnded() const {
  for (auto& entry : entries)
    if (IsOver(entry)) return &entry;
  return nullptr;
}

LeagueBadge Leagues::NextBadge() const {
  auto last = LastEnded();
  if (!last) return LeagueBadge::ELITE;
  constexpr int kSteps[] = {1, 0, -1};
  int badge = int(last->badge) + kSteps[int(ZoneOf(last->rank))];
  return LeagueBadge(std::clamp(badge, int(LeagueBadge::ELITE), int(LeagueBadge::LEGEND)));
}

int Leagues::BadgeNow() const {
  if (!IsIn()) return -1;
  return int(HasEntered() && IsRunning() ? entries[0].badge : NextBadge());
}

bool Leagues::Join() {
  if (player.profile.level < kLeagueLevel || !IsRunning()) return false;
  if (HasEntered()) return true;
  int badge = int(NextBadge());
  auto groups = server.database.Ask(
      "SELECT bucket, count(*) FROM league WHERE season = ? AND badge = ? GROUP BY bucket "
      "ORDER BY bucket DESC LIMIT 1",
      {season.number, badge});
  int64_t bucket = groups.empty() ? 1 : groups[0][0].Int();
  if (!groups.empty() && groups[0][1].Int() >= server.configuration.Prices().league.players) ++bucket;
  server.database.Change("INSERT INTO league(player, season, badge, bucket) VALUES(?, ?, ?, ?)",
                         {player.id, season.number, badge, bucket});
  Read();
  return true;
}

void Leagues::Count(int bricks) {
  if (bricks <= 0 || !Join()) return;
  server.database.Change(
      "UPDATE league SET score = score + ?, bet = ? WHERE player = ? AND season = ?",
      {bricks, server.configuration.Bet(City(server, player).BankLevel()), player.id, season.number});
  Read();
}

// The same each time for the same group, and never less than before.
PlayerData Leagues::MadeUp(const Entry& group, int diligence) const {
  int badge = int(group.badge), players = server.configuration.Prices().league.players;
  auto seed = uint64_t(((group.season * 10 + badge) * 10'000 + group.bucket) * 1000);
  // Steps of this size meet all of them before one comes again.
  constexpr int kStep = 131;
  LetteredStranger who(Random(seed).Below(LetteredStranger::kAll) + diligence * kStep);
  Random random(seed + uint64_t(diligence));
  PlayerData data;
  data.pname = who.name;
  data.image = who.face;
  data.pImg = std::to_string(data.image);
  data.level = kLeagueLevel + 4 * badge + random.Below(5) + diligence * 12 / players;
  double passed = group.season < season.number
                      ? 1
                      : double(server.Now() - season.begins) / double(season.ends - season.begins);
  int wins = 1 + int(kMostWins * std::pow(kKeener, badge) * std::pow(double(diligence + 1) / players, 3));
  for (int win = 0; win < wins; ++win) {
    bool isWon = random.Between(win, win + 1) <= passed * wins;
    int bricks = kLeastBricks + kMoreBricks * badge + random.Below(kBricksVary);
    if (isWon) data.score += bricks;
  }
  data.frameId = AnyOutfit(random, server.configuration, server.configuration.Bet(1, badge)).frameId;
  return data;
}

std::vector<PlayerData> Leagues::Group(const Entry& of) const {
  std::vector<PlayerData> group;
  for (auto& row : server.database.Ask(
           "SELECT player, score FROM league WHERE season = ? AND badge = ? AND bucket = ? ORDER BY rowid",
           {of.season, int(of.badge), of.bucket})) {
    auto member = server.players.Find(row[0].Text());
    if (!member) continue;
    auto& profile = member->profile;
    // The place of one who has deleted the account stays, without telling who it was.
    if (member->name.empty()) member->name = MadeUp(of, int(group.size())).pname;
    group.push_back({member->id, member->name, int(row[1].Int()), 0, profile.image, profile.pImg,
                     profile.level, profile.equippedItem.frameId});
  }
  // The keenest stay to the last, so that the top isn't free when real players come.
  for (int diligence = int(group.size()); diligence < server.configuration.Prices().league.players;
       ++diligence)
    group.push_back(MadeUp(of, diligence));
  std::ranges::stable_sort(group, std::greater(), &PlayerData::score);
  for (size_t i = 0; i < group.size(); ++i) group[i].rank = int(i) + 1;
  return group;
}

PlayerData Leagues::Self(const std::vector<PlayerData>& group) const {
  auto self = std::ranges::find(group, player.id, &PlayerData::pid);
  return self == group.end() ? PlayerData() : *self;
}

League Leagues::Tell(bool withGroup) {
  if (IsIn()) Join();  // whoever was in the last season is in the new one as soon as they look
  int64_t now = server.Now();
  League league;
  // What stands between seasons has no "on" in it.
  league.leagueStatus = IsRunning() ? "ongoing" : "ended";
  (IsRunning() ? league.remainingTime : league.timeLeftForNewLeague) =
      (IsRunning() ? season.ends : season.next) - now;
  if (!IsIn()) return league;

  auto badge = LeagueBadge(BadgeNow());
  league.currentLeaguegroup = NameOf(badge);
  league.nextLeagueGroup = NameOf(std::min(LeagueBadge(int(badge) + 1), LeagueBadge::LEGEND));
  if (auto last = LastEnded())
    league.previousLeagueData = {std::to_string(last->season), NameOf(last->badge),
                                 std::to_string(last->bucket), last->rank};
  auto group = Group(entries[0]);
  if (withGroup)
    league.data = std::move(group);
  else
    league.data = {Self(group)};
  return league;
}

std::vector<LReward> Leagues::PrizeOf(int rank, LeagueBadge badge, int64_t bet) const {
  auto& league = server.configuration.Prices().league;
  double growth = 1 + league.morePerBadge * int(badge);
  for (auto prize : league.prizes) {
    if (rank > prize.toRank) continue;
    prize.bets *= growth;
    prize.gems = int(std::lround(prize.gems * growth));
    Balances worth = Configuration::Worth(prize, bet, 1);
    std::vector<LReward> rewards = {{"coins", int(worth.coins)}, {"gems", int(worth.gems)}};
    std::erase_if(rewards, [](auto& reward) { return reward.value <= 0; });
    return rewards;
  }
  return {};
}

// Of the season that runs, in the coins that it would pay now: those of the last match that counted for it.
RewardData Leagues::Prizes() const {
  int64_t bet = HasEntered() && IsRunning() ? entries[0].bet : 0;
  if (!bet) bet = server.configuration.Bet(City(server, player).BankLevel());
  auto of = [&](LeagueBadge badge) {
    auto prize = [&](int rank) { return PrizeOf(rank, badge, bet); };
    return Badge{prize(1), prize(4), prize(11), prize(kSafe), prize(kSafe + 1)};
  };
  using enum LeagueBadge;
  return {of(ELITE), of(MASTER), of(GRAND_MASTER), of(EPIC), of(MYTHICAL), of(LEGEND)};
}

std::vector<LeagueRewards> Leagues::Won() const {
  std::vector<LeagueRewards> won;
  for (auto& entry : entries) {
    if (!IsOver(entry) || entry.score == 0) continue;
    for (auto& reward : PrizeOf(entry.rank, entry.badge, entry.bet))
      won.push_back(
          {reward.type, reward.value, "league " + std::to_string(entry.season) + " " + reward.type});
  }
  return won;
}

std::vector<LeagueRewards> Leagues::Unclaimed() {
  auto rewards = Won();
  std::erase_if(rewards, [this](auto& reward) { return server.players.WasBooked(player, reward.id); });
  return rewards;
}

std::vector<LeagueRewards> Leagues::Claim(const std::vector<std::string>& ids) {
  auto rewards = Won();
  std::erase_if(rewards, [&](auto& reward) { return std::ranges::find(ids, reward.id) == ids.end(); });
  for (auto& reward : rewards)
    Give(server, player, AmountOf(reward.rewardType, reward.value), "league", reward.id);
  return rewards;
}
