#include "server/Rewards.h"

#include "app/Currencies.h"
#include "base/DateTime.h"
#include "server/GameServer.h"

namespace {

struct DailyLogins {
  int count = 0;  // days with a login so far
  RECORD(count)
};

std::string Today(const GameServer& server) {
  return DateTime::Utc(server.Now()).Shown("yyyy-MM-dd");
}

std::string FreeEnergyToday(const GameServer& server) {
  return "free energy " + Today(server);
}

}  // namespace

bool Give(GameServer& server, PlayerAccount& player, Balances gift, const std::string& reason,
          const std::string& once, bool* discard) {
  int64_t room =
      std::max<int64_t>(0, server.configuration.Values().start.maxenergy - player.profile.energies);
  if (discard) *discard = gift.energies > room;
  gift.energies = std::min(gift.energies, room);
  return server.players.Book(player, gift, reason, once);
}

Balances AmountOf(int currency, int64_t amount) {
  using enum GACHA::CurrencyType;
  Balances balances;
  auto kind = CurrencyFromNumber(currency);
  if (kind == COIN) balances.coins = amount;
  if (kind == BRICKS) balances.bricks = amount;
  if (kind == GEMS) balances.gems = amount;
  if (kind == ENERGY) balances.energies = amount;
  return balances;
}

LoginStreakData DailyLogin(GameServer& server, PlayerAccount& player) {
  auto& week = server.configuration.Values().dailyreward;
  LoginStreakData streak;
  streak.ftueLevel = player.profile.ftueLevel;
  streak.accDelState = int(player.state);
  for (auto& reward : week.Reward)
    streak.loginReward.push_back({int(streak.loginReward.size()) + 1, week.ShowChest, false, reward, {}, {}});
  if (week.Reward.empty()) return streak;

  auto logins = server.players.Load<DailyLogins>(player.id, "daily logins");
  int today = logins.count % int(week.Reward.size());
  auto& reward = week.Reward[size_t(today)];
  Balances gift{reward.Coins, reward.Gems, reward.Bricks, reward.Energy};
  if (!Give(server, player, gift, "daily login", "daily login " + Today(server),
            &streak.loginReward[size_t(today)].Discard))
    return streak;
  ++logins.count;
  server.players.Store(player.id, "daily logins", logins);
  streak.bonusStreak = today;
  return streak;
}

bool HasFreeEnergy(GameServer& server, const PlayerAccount& player) {
  return player.profile.energies == 0 && !server.players.WasBooked(player, FreeEnergyToday(server));
}

bool GiveFreeEnergy(GameServer& server, PlayerAccount& player) {
  return player.profile.energies == 0 &&
         Give(server, player, {.energies = 1}, "free energy", FreeEnergyToday(server));
}

std::optional<FbLoginReward> FacebookReward(GameServer& server, PlayerAccount& player) {
  auto& start = server.configuration.Values().start;
  auto currency = CurrencyFromNumber(start.fbrewardtype).value_or(GACHA::CurrencyType::GEMS);
  Balances gift = AmountOf(int(currency), start.fbreward);
  if (!Give(server, player, gift, "first login with Facebook", "facebook")) return std::nullopt;
  return FbLoginReward{int(gift.coins), int(gift.gems), int(gift.bricks), int(gift.energies), false};
}
