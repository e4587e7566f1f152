/*
 * Makes the calendar of login rewards and gives the one that is due. DailyLogin scales the
 * configured week to the player's bank, finds the place in the calendar by counting earlier
 * bookings, and lets GiveDay pay at most once a day. What was given is stored as an UnseenReward
 * and put into the answer of later logins that day, until SeeDailyLogin overwrites it.
 */
#include "app/eFTUEState.h"
#include "server/ChestOpening.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Rewards.h"

// Four weeks of rewards for coming back.

namespace {

// This is both the reason of each booking, which DailyLogin counts to find the player's place, and
// the start of the daily key in GiveDay. Changing it would send everyone back to the first day.
constexpr const char* kReason = "daily login";
constexpr const char* kUnseen = "unseen login reward";
// Before that the first match and the bank come first.
constexpr int kFirstLevel = int(eFTUEState::SecondLudoFtue);
constexpr int kWeeks = 4;  // then they begin anew

// Told again at each login of its day until the player has collected it: an answer can get lost.
struct UnseenReward {
  std::string day;
  // Counted from 0, as an index into the calendar, while the days in the calendar count from 1.
  int place = 0;
  LoginReward reward;
  RECORD(day, place, reward)
};

// Each week goes like the first, which the configuration names.
int DayOfWeek(const Configuration& configuration, int day) {
  // With seven rewards, day 7 stays 7, day 8 is 1 again and day 14 is 7. The week must not be
  // empty, or this divides by zero; the loop in DailyLogin doesn't run for an empty one.
  return (day - 1) % int(configuration.Values().dailyreward.Reward.size()) + 1;
}

// The configuration names what a player with the first bank gets.
DailyReward GrownBy(const Configuration& configuration, int bankLevel, DailyReward reward) {
  // The coins are turned into bets of the first bank and back at the player's own bet. If the
  // first bet is 500, then 1000 coins are 2 bets, worth 4000 to a player whose bet is 2000. The
  // lower limit of 1 avoids a division by zero when there are no lobbies.
  double bets = double(reward.Coins) / double(std::max<int64_t>(1, configuration.Bet(1)));
  Balances worth = configuration.Worth({.bets = bets, .bricks = reward.Bricks}, bankLevel);
  reward.Coins = int(worth.coins);
  reward.Bricks = int(worth.bricks);
  return reward;
}

const Economy::Login::Chest* ChestOf(const Configuration& configuration, int day) {
  auto& chests = configuration.Prices().login.chests;
  auto found = std::ranges::find(chests, DayOfWeek(configuration, day), &Economy::Login::Chest::day);
  // Null means that the day has no chest. Otherwise it points into the configuration, so it must
  // not outlive it.
  return found == chests.end() ? nullptr : &*found;
}

std::vector<OtherReward> DiceOf(GameServer& server, PlayerAccount& player, int day) {
  auto& lent = server.configuration.Prices().login.dice;
  if (DayOfWeek(server.configuration, day) != lent.day) return {};
  Items items(server, player);
  // The first listed dice that the player doesn't have are offered, or none if there are no such
  // dice. It is judged by what the player has now, so the matching day of every week shows the
  // same ones.
  auto isNew = [&](int id) { return !items.Has(EquipmentItemType::DICE, id); };
  auto found = std::ranges::find_if(lent.ids, isNew);
  if (found == lent.ids.end()) return {};
  return {{*found, "dice", lent.hours}};
}

// False when it was given before.
bool GiveDay(GameServer& server, PlayerAccount& player, LoginReward& due, int bankLevel) {
  std::string once = kReason + (" " + Today(server));
  // This comes before anything is given, so that a second login on the same day neither opens
  // another chest nor lends dice again.
  if (server.players.WasBooked(player, once)) return false;
  auto& [coins, gems, bricks, energy, _] = due.Reward;
  if (auto chest = ChestOf(server.configuration, due.Day)) {
    using enum GACHA::CurrencyType;
    int64_t bet = server.configuration.Bet(bankLevel);
    auto contents = Promise(server.configuration, *chest, bet, bankLevel);
    // The day's own amounts go in with the chest's contents, so OpenChest hands out both under one
    // key and this branch needs no Give.
    contents.CR = {{COIN, {coins}}, {GEMS, {gems}}, {BRICKS, {bricks}}, {ENERGY, {energy}}};
    due.ChestReward = OpenChest(server, player, contents, bet, kReason, once);
    due.ChestReward->CHT = int(chest->type);
    due.Discard = due.ChestReward->CUR.discardEnergies;
  } else {
    Give(server, player, {coins, gems, bricks, energy}, kReason, once, &due.Discard);
  }
  // Dice come on top, with or without a chest. Their time is configured in hours and lent in
  // milliseconds.
  for (auto& dice : due.OtherRewards)
    Items(server, player).Lend(EquipmentItemType::DICE, dice.id, dice.time * Milliseconds::kHour);
  return true;
}

}  // namespace

LoginStreakData DailyLogin(GameServer& server, PlayerAccount& player) {
  auto& week = server.configuration.Values().dailyreward;
  int bankLevel = City(server, player).BankLevel();
  LoginStreakData streak;
  streak.ftueLevel = player.profile.ftueLevel;
  streak.accDelState = int(player.state);
  for (int day = 1; day <= kWeeks * int(week.Reward.size()); ++day) {
    auto& reward = week.Reward[size_t(DayOfWeek(server.configuration, day)) - 1];
    streak.loginReward.push_back({day,
                                  week.ShowChest || ChestOf(server.configuration, day),
                                  false,
                                  GrownBy(server.configuration, bankLevel, reward),
                                  DiceOf(server, player, day),
                                  {}});
  }
  bool isDue = server.HasLoginRewards() && !streak.loginReward.empty() && streak.ftueLevel >= kFirstLevel;
  // Players who get nothing yet still receive the whole calendar.
  if (!isDue) return streak;

  // Days away set nobody back: it goes on with each reward.
  int today = server.players.TimesBooked(player, kReason) % int(streak.loginReward.size());
  // With 28 days and 30 rewards booked, the index is 2, the third day. Once today's reward is
  // booked, this already points at the next one, so below the place is taken from the stored
  // record instead.
  auto& due = streak.loginReward[size_t(today)];
  // It is stored only when it was given just now, after GiveDay has filled in the chest's
  // contents. Storing it at each login would bring back a reward that was already seen.
  if (GiveDay(server, player, due, bankLevel))
    server.players.Store(player.id, kUnseen, UnseenReward{Today(server), today, due});
  auto unseen = server.players.Load<UnseenReward>(player.id, kUnseen);
  // Another day means that the reward was seen or is an old one. The place is checked as well,
  // since the calendar may have become shorter after it was stored.
  if (unseen.day != Today(server) || size_t(unseen.place) >= streak.loginReward.size()) return streak;
  streak.bonusStreak = unseen.place;
  // The stored reward replaces the fresh entry, so that a repeated answer shows the same chest
  // contents and amounts.
  streak.loginReward[size_t(unseen.place)] = unseen.reward;
  return streak;
}

void SeeDailyLogin(GameServer& server, const PlayerAccount& player) {
  // The empty record has no day, so it never matches today and DailyLogin stops repeating the
  // reward. The booking stays, and nothing is paid again.
  server.players.Store(player.id, kUnseen, UnseenReward());
}
