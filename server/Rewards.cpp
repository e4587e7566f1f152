/*
 * Works out what a player is given and books it through Players::Book. Most rewards build a
 * Balances value from the configuration or from a currency and hand it to Give, which trims energy
 * to the player's limit first; the first coins are booked directly. Each of these gifts carries a
 * key that marks it as given: the day for free energy, the level for a level reward, a fixed word
 * for the two that come once.
 */
#include "server/Rewards.h"

#include "base/DateTime.h"
#include "base/Milliseconds.h"
#include "match/PlayerJoinedData.h"
#include "net/Currencies.h"
#include "server/City.h"
#include "server/GameServer.h"

namespace {

std::string FreeEnergyToday(const GameServer& server) {
  return "free energy " + Today(server);
}

}  // namespace

std::string Today(const GameServer& server) {
  return DateTime::Utc(server.Now()).Shown("yyyy-MM-dd");
}

int64_t UntilTomorrow(const GameServer& server) {
  // The remainder is the time since midnight UTC, so the result runs from 1 to a whole day: at
  // midnight itself it is kDay, not 0.
  return Milliseconds::kDay - server.Now() % Milliseconds::kDay;
}

int64_t RoomForEnergy(const GameServer& server, const PlayerAccount& player) {
  // A player above the limit has no room, rather than a negative one that would take energy away
  // in Give.
  return std::max<int64_t>(0, server.configuration.Values().start.maxenergy - player.profile.energies);
}

bool Give(GameServer& server, PlayerAccount& player, Balances gift, const std::string& reason,
          const std::string& once, bool* discard) {
  int64_t room = RoomForEnergy(server, player);
  // Compared before the next line cuts the gift. With a limit of 10, 8 energies and a gift of 5,
  // room is 2: `discard` becomes true and 2 are booked.
  if (discard) *discard = gift.energies > room;
  gift.energies = std::min(gift.energies, room);
  return server.players.Book(player, gift, reason, once);
}

void GiveFirstCoins(GameServer& server, PlayerAccount& player) {
  server.players.Book(player, {.coins = server.configuration.Values().start.gold}, "first coins",
                      "first coins");
}

Balances AmountOf(int currency, int64_t amount) {
  using enum GACHA::CurrencyType;
  Balances balances;
  auto kind = CurrencyFromNumber(currency);
  // An unknown number leaves `kind` empty, which equals none of these, so the balances stay at
  // zero.
  if (kind == COIN) balances.coins = amount;
  if (kind == BRICKS) balances.bricks = amount;
  if (kind == GEMS) balances.gems = amount;
  if (kind == ENERGY) balances.energies = amount;
  return balances;
}

Balances AmountOf(const std::string& currency, int64_t amount) {
  auto kind = CurrencyFromWord(currency);
  return kind ? AmountOf(int(*kind), amount) : Balances();
}

bool HasFreeEnergy(GameServer& server, const PlayerAccount& player) {
  return player.profile.energies == 0 && !server.players.WasBooked(player, FreeEnergyToday(server));
}

bool GiveFreeEnergy(GameServer& server, PlayerAccount& player) {
  // The check for zero comes first, so that the day's key isn't used up while the player still has
  // energy.
  return player.profile.energies == 0 &&
         Give(server, player, {.energies = 1}, "free energy", FreeEnergyToday(server));
}

levelUpReward LevelReward(GameServer& server, PlayerAccount& player) {
  auto& prices = server.configuration.Prices().levelUp;
  int level = player.profile.level;
  // With gemsAtEach 5, level 10 pays gems and level 11 coins. A setting of 0 turns gems off and
  // must be ruled out before the division.
  bool isInGems = prices.gemsAtEach > 0 && level % prices.gemsAtEach == 0;
  Balances gift = server.configuration.Worth(
      isInGems ? Economy::Reward{.gems = prices.gems} : Economy::Reward{.bets = double(prices.bets)},
      City(server, player).BankLevel());
  levelUpReward reward;
  reward.type = int(isInGems ? GACHA::CurrencyType::GEMS : GACHA::CurrencyType::COIN);
  reward.value = int(isInGems ? gift.gems : gift.coins);
  std::string reason = "level " + std::to_string(level);
  // The reason is also the key, so a level that was rewarded before answers a value of 0.
  if (!Give(server, player, gift, reason, reason)) reward.value = 0;
  return reward;
}

std::optional<FbLoginReward> FacebookReward(GameServer& server, PlayerAccount& player) {
  auto& start = server.configuration.Values().start;
  auto currency = CurrencyFromNumber(start.fbrewardtype).value_or(GACHA::CurrencyType::GEMS);
  Balances gift = AmountOf(int(currency), start.fbreward);
  if (!Give(server, player, gift, "first login with Facebook", "facebook")) return std::nullopt;
  return FbLoginReward{int(gift.coins), int(gift.gems), int(gift.bricks), int(gift.energies), false};
}
