#include "server/City.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "tutorial/eFTUEState.h"

// The week of rewards for coming back.

namespace {

constexpr const char* kReason = "daily login";
constexpr const char* kUnseen = "unseen login reward";
// Before that the first match and the bank come first.
constexpr int kFirstLevel = int(eFTUEState::SecondLudoFtue);

// Told again at each login of its day until the player has collected it: an answer can get lost.
struct UnseenReward {
  std::string day;
  int place = 0;
  LoginReward reward;
  RECORD(day, place, reward)
};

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
  bool isDue = server.HasLoginRewards() && !streak.loginReward.empty() && streak.ftueLevel >= kFirstLevel;
  if (!isDue) return streak;

  // Days away don't set the week back: it goes on with each reward.
  int today = server.players.TimesBooked(player, kReason) % int(streak.loginReward.size());
  auto& due = streak.loginReward[size_t(today)];
  std::string once = kReason + (" " + Today(server));
  if (Give(server, player, {due.Reward.Coins, due.Reward.Gems, due.Reward.Bricks, due.Reward.Energy}, kReason,
           once, &due.Discard))
    server.players.Store(player.id, kUnseen, UnseenReward{Today(server), today, due});
  auto unseen = server.players.Load<UnseenReward>(player.id, kUnseen);
  if (unseen.day != Today(server) || size_t(unseen.place) >= streak.loginReward.size()) return streak;
  streak.bonusStreak = unseen.place;
  streak.loginReward[size_t(unseen.place)] = unseen.reward;
  return streak;
}

void SeeDailyLogin(GameServer& server, const PlayerAccount& player) {
  server.players.Store(player.id, kUnseen, UnseenReward());
}
