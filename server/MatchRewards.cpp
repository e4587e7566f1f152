/*
 * Settles a match for one seat: gives the prizes of its place, then counts the match in the
 * player's profile, kill chest, league and daily goals. RewardSeat leads through it and turns away
 * seats without a place, bots and seats already settled. Matches that weren't really played end
 * early, with the bet given back and nothing counted. For the others a copy of the profile is
 * taken after the prizes, and what the counting changes against it decides which news is pushed.
 * Those who left get no prizes, but the match still counts for them.
 */
#include "server/MatchRewards.h"

#include "app/eFTUEState.h"
#include "match/rules/Earnings.h"
#include "match/rules/Experience.h"
#include "menu/InGameNotificationData.h"
#include "server/Chests.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Leagues.h"
#include "server/Referrals.h"
#include "server/Rewards.h"

namespace {

const RewardPrices& PricesFor(const TableState& table) {
  return PricesFor(table.lobby.rewards, int(table.chairs.size()));
}

// Two who meet only so that one leaves at once earn nothing by it.
constexpr int kTurnsToEarn = 10;

// The others must all have left, and this seat not, within its own first turns: at 10 turns the
// bet still goes back, at 11 the win is paid.
bool IsWonByLeaving(const TableState& table, int seat) {
  for (int other = 0; other < int(table.chairs.size()); ++other)
    if (other != seat && table.SeatAt(other).status != EPlayerState::LEFT) return false;
  return table.SeatAt(seat).status != EPlayerState::LEFT && table.Turns(seat) <= kTurnsToEarn;
}

// Whoever called a search or a room off may have been too late by a moment. That costs nothing.
bool IsUnplayed(const TableState& table) {
  // A game without any input is unplayed too, since all_of holds for an empty list.
  return std::ranges::all_of(table.game->Inputs(),
                             [](auto& input) { return input.kind == LudoGame::Input::Leave; });
}

void CountMatch(GameServer& server, PlayerAccount& player, const TableState& table, const Seat& standing) {
  auto& profile = player.profile;
  bool left = standing.status == EPlayerState::LEFT;
  bool won = standing.place == 0 && !left;
  ++profile.totalMatches;
  (table.chairs.size() == 2 ? profile.won2p : profile.won4p) += won;
  // Leaving ends the streak like a defeat, even with place 0.
  profile.winStreak = won ? profile.winStreak + 1 : 0;
  profile.bestWinStreak = std::max(profile.bestWinStreak, profile.winStreak);
  profile.kills += standing.kills;
  int xp = left ? 0 : PricesFor(table).lobby_xp * (won ? 2 : 1);
  // The loop below pays for levels one by one, so a big gain can raise several: if level 3 takes
  // 100 and level 4 takes 150, then 270 points become level 5 with 20 left.
  profile.xp += int(Items(server, player).With(Power::Experience, xp));
  while (profile.xp >= ExperienceOf(profile.level)) profile.xp -= ExperienceOf(profile.level++);
  profile.xpData = {profile.level, profile.xp, ExperienceOf(profile.level)};
}

// A friend's cheap room fills the chest with little, and a dear match with no more than any other.
void FillKillChest(GameServer& server, PlayerAccount& player, double bet, int kills) {
  auto& profile = player.profile;
  double own = double(server.configuration.Bet(City(server, player, City::Visitor::Raider).BankLevel()));
  double before = profile.killBet > 0 ? profile.killBet : own;
  int all = profile.dailyKills + kills;
  // The average bet over the day's kills, with this match's bet capped at the player's own. After
  // 3 kills at 100, one more at a bet of 500 with an own bet of 200 makes (100 * 3 + 200 * 1) / 4
  // = 125. Without new kills it stays, which also avoids dividing by 0 on an empty chest.
  if (kills) profile.killBet = (before * profile.dailyKills + std::min(bet, own) * kills) / all;
  profile.dailyKills = all;
}

void CountForGoals(GameServer& server, PlayerAccount& player, const TableState& table, const Seat& standing) {
  if (standing.status == EPlayerState::LEFT) return;
  bool won = standing.place == 0;
  CountForGoals(server, player, GoalType::Play);
  CountForGoals(server, player, GoalType::PlayWithFriends, table.gameType == EGameType::PRIVATE);
  CountForGoals(server, player, GoalType::Capture, standing.kills);
  CountForGoals(server, player, GoalType::Win, won);
  CountForGoals(server, player, GoalType::WinAgainstThree, won && table.chairs.size() == 4);
}

// Newcomers have played their first match against others, however it ended.
void LeadOnFromMatch(GameServer& server, PlayerAccount& player) {
  City(server, player, City::Visitor::Raider).LeadOn(eFTUEState::SecondLudoFtue, eFTUEState::RaidFTUEState);
}

// Police for the winner's bank. Newcomers get none before they know what it is for.
void WinShield(GameServer& server, PlayerAccount& player, const TableState& table, PlayerJoinedData& seat) {
  City city(server, player, City::Visitor::Raider);
  bool knows = KnowsPolice(eFTUEState(player.profile.ftueLevel));
  if (!city.kept.hasBank || !knows || !BringsShield(int(table.chairs.size()))) return;
  // When no shield could be taken, bricks are booked instead, more or fewer by the bank's level,
  // and the police goal doesn't count.
  seat.wonShield = city.TakeShield();
  if (seat.wonShield) return CountForGoals(server, player, GoalType::Police);
  auto& prices = server.configuration.Prices();
  seat.wonSBricks = prices.bank.bricksForShield * prices.BrickFactor(city.BankLevel());
  server.players.Book(player, {.bricks = seat.wonSBricks}, "shield without room", table.Once("shield"));
}

// What the match has brought besides, for the game to tell.
void PushProgress(GameServer& server, const PlayerAccount& player, const PlayerProfileData& before) {
  auto& now = player.profile;
  auto push = [&](Notification_Type type, const NotificationData& data) {
    server.live.Push(player.id, ESocketCallType::Notifications, InGameNotificationData{NameOf(type), data});
  };
  if (now.level > before.level) push(Notification_Type::XP_LEVEL_UP, {.level = now.level});
  int chest = server.configuration.Values().killchest.maxkills;
  // Only the match that crosses the limit tells it: if that is 20, going from 18 to 21 does, going
  // from 21 to 22 doesn't.
  if (IsKillChestOpen(server) && before.dailyKills < chest && now.dailyKills >= chest)
    push(Notification_Type::KILL_CHEST, {.target = chest, .targetAchieved = chest});
}

}  // namespace

void RewardSeat(GameServer& server, TableState& table, int seat) {
  Chair& chair = table.chairs[size_t(seat)];
  const Seat& standing = table.SeatAt(seat);
  bool left = standing.status == EPlayerState::LEFT;
  if ((standing.place < 0 && !left) || chair.isRewarded || chair.IsBot()) return;
  auto player = server.players.Find(chair.player);
  if (!player) return;
  server.CopySoon();
  if (IsWonByLeaving(table, seat) || IsUnplayed(table)) {
    chair.betBack = table.lobby.betCoins;
    server.players.Book(*player, {.coins = chair.betBack}, "bet given back", table.Once("bet given back"));
    if (!left) LeadOnFromMatch(server, *player);
    chair.isRewarded = true;
    return;
  }
  auto& prices = PricesFor(table);
  // Those who still played at the end have places too, in the order of their seats.
  auto ofPlace = [&](const std::vector<int>& list) {
    // A place alone isn't enough: the status must be WON, and a place beyond the list's end brings
    // 0, such as place 2 in a list of two.
    bool isPaid = standing.status == EPlayerState::WON && size_t(standing.place) < list.size();
    return isPaid ? list[size_t(standing.place)] : 0;
  };
  if (!left) {
    chair.data.wonBricks = ofPlace(prices.bricks) + FoundBricks(standing, prices);
    chair.data.wonEnergies = ofPlace(prices.energies);
    Give(server, *player, {.bricks = chair.data.wonBricks, .energies = chair.data.wonEnergies}, "match",
         table.Once("match"));
    if (standing.place == 0 && table.gameType == EGameType::ONLINE) {
      chair.chestType = Chests(server, *player).Win(table.lobby, standing.place);
      WinShield(server, *player, table, chair.data);
    }
  }
  // Has to be copied before CountMatch and FillKillChest, as they change the level and dailyKills
  // in place.
  PlayerProfileData before = player->profile;
  CountMatch(server, *player, table, standing);
  player->profile.totalWonBricks += chair.data.wonBricks;
  FillKillChest(server, *player, table.lobby.betCoins, standing.kills);
  server.players.Save(*player);
  LeadOnFromMatch(server, *player);
  if (!left) CountReferral(server, *player);
  // Only the bricks for the place count in the league, not the found ones.
  if (!left) Leagues(server, *player).Count(ofPlace(prices.bricks));
  PushProgress(server, *player, before);
  CountForGoals(server, *player, table, standing);
  chair.isRewarded = true;
  chair.data.levelUp = player->profile.level > before.level;
  if (chair.data.levelUp) chair.data.levelUpReward = LevelReward(server, *player);
  chair.data.level = player->profile.level;
}
