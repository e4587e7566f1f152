#include "server/City.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "tutorial/eFTUEState.h"

// The week of rewards for coming back.

namespace {

constexpr const char* kReason = "daily login";
// Before that the first match and the bank come first.
constexpr int kFirstLevel = int(eFTUEState::SecondLudoFtue);

// The configuration names what a player with the first bank gets.
DailyReward GrownBy(const Configuration& configuration, int bankLevel, DailyReward reward) {
  double bets = double(reward.Coins) / double(std::max<int64_t>(1, configuration.Bet(1)));
  Balances worth = configuration.Worth({.bets = bets, .bricks = reward.Bricks}, bankLevel);
  reward.Coins = int(worth.coins);
  reward.Bricks = int(worth.bricks);
  return reward;
}

}  // namespace

LoginStreakData DailyLogin(GameServer& server, PlayerAccount& player) {
  auto& week = server.configuration.Values().dailyreward;
  int bankLevel = City(server, player).BankLevel();
  LoginStreakData streak;
  streak.ftueLevel = player.profile.ftueLevel;
  streak.accDelState = int(player.state);
  for (int day = 1; day <= int(week.Reward.size()); ++day) {
    bool isLast = day == int(week.Reward.size());
    streak.loginReward.push_back({day,
                                  week.ShowChest || isLast,
                                  false,
                                  GrownBy(server.configuration, bankLevel, week.Reward[size_t(day) - 1]),
                                  {},
                                  {}});
  }
  if (streak.loginReward.empty() || streak.ftueLevel < kFirstLevel) return streak;

  // Days away don't set the week back: it goes on with each reward.
  int today = server.players.TimesBooked(player, kReason) % int(streak.loginReward.size());
  auto& due = streak.loginReward[size_t(today)];
  std::string once = kReason + (" " + Today(server));
  if (Give(server, player, {due.Reward.Coins, due.Reward.Gems, due.Reward.Bricks, due.Reward.Energy}, kReason,
           once, &due.Discard))
    streak.bonusStreak = today;
  return streak;
}
