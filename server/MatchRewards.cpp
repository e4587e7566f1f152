#include "server/MatchRewards.h"

#include "match/rules/Earnings.h"
#include "match/rules/Experience.h"
#include "server/GameServer.h"
#include "server/Rewards.h"

namespace {

const RewardPrices& PricesFor(const TableState& table) {
  return PricesFor(table.lobby.rewards, int(table.chairs.size()));
}

void CountMatch(PlayerProfileData& profile, const TableState& table, const Seat& standing) {
  bool left = standing.status == EPlayerState::LEFT;
  bool won = standing.place == 0 && !left;
  ++profile.totalMatches;
  (table.chairs.size() == 2 ? profile.won2p : profile.won4p) += won;
  profile.winStreak = won ? profile.winStreak + 1 : 0;
  profile.kills += standing.kills;
  profile.dailyKills += standing.kills;
  profile.xp += left ? 0 : PricesFor(table).lobby_xp * (won ? 2 : 1);
  while (profile.xp >= ExperienceOf(profile.level)) profile.xp -= ExperienceOf(profile.level++);
  profile.xpData = {profile.level, profile.xp, ExperienceOf(profile.level)};
}

}  // namespace

void RewardSeat(GameServer& server, TableState& table, int seat) {
  Chair& chair = table.chairs[size_t(seat)];
  const Seat& standing = table.SeatAt(seat);
  bool left = standing.status == EPlayerState::LEFT;
  if ((standing.place < 0 && !left) || chair.isRewarded || chair.IsBot()) return;
  auto player = server.players.Find(chair.player);
  if (!player) return;
  auto& prices = PricesFor(table);
  auto ofPlace = [&](const std::vector<int>& list) {
    return size_t(standing.place) < list.size() ? list[size_t(standing.place)] : 0;
  };
  if (!left) {
    chair.data.wonBricks = ofPlace(prices.bricks) + FoundBricks(standing, prices);
    chair.data.wonEnergies = ofPlace(prices.energies);
    Give(server, *player, {.bricks = chair.data.wonBricks, .energies = chair.data.wonEnergies}, "match",
         table.Once("match"));
  }
  CountMatch(player->profile, table, standing);
  server.players.Save(*player);
  chair.isRewarded = true;
  chair.data.levelUp = player->profile.level > chair.data.level;
  chair.data.level = player->profile.level;
}
