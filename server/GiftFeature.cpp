/*
 * Pays out two kinds of gift: a chest filled by captures, and coins that were set aside for a
 * player or help one who can't afford a match. The handlers work on the call's profile and pay
 * through Give, relying on the transaction around them. OfferedCoins shows what ClaimCoins would
 * pay, and both work it out afresh.
 */
#include "base/Random.h"
#include "rewards/FreeRewards.h"
#include "server/City.h"
#include "server/FreeCoins.h"
#include "server/GameServer.h"
#include "server/Rewards.h"

// The chest for captured tokens, and coins that were given to a player.

namespace {

// Both ends are included: 5 to 8 draws 5 plus 0 to 3. If most is below least, the result is least.
CReward Won(Random& random, GACHA::CurrencyType currency, int least, int most) {
  return {int(currency), least + random.Below(std::max(0, most - least) + 1), false};
}

// The captures are spent in the same transaction that pays for them, so no chest opens twice.
Json ClaimKillChest(Call& call) {
  GameServer& server = call.server;
  auto& chest = server.configuration.Values().killchest;
  auto& profile = call.player.profile;
  if (!IsKillChestOpen(server) || profile.dailyKills < chest.maxkills) throw Refusal("no chest is full");
  // Read before killBet is cleared below. Without a recorded bet, the one for the player's bank
  // level counts.
  double bet = profile.killBet > 0 ? profile.killBet
                                   : double(server.configuration.Bet(City(server, call.player).BankLevel()));
  profile.dailyKills = 0;
  profile.killBet = 0;
  ++profile.killChestClaimed;
  server.players.Save(call.player);

  // The chest's coins are set in bets: 0.5 at a bet of 1000 makes 500. Fractions are cut off.
  auto coins = [&](float bets) { return int(bets * bet); };
  using enum GACHA::CurrencyType;
  Json answer = Json::MakeArray();
  Random random = server.Chance();
  // A braced list is evaluated from left to right, so a seeded server draws coins, gems and energy
  // in a fixed order.
  for (CReward won : {Won(random, COIN, coins(chest.minMul), coins(chest.maxMul)),
                      Won(random, GEMS, chest.minGem, chest.maxGem),
                      Won(random, ENERGY, chest.minEnergy, chest.maxEnergy)}) {
    if (won.value <= 0) continue;
    // Comes before ToTree, so that what Give writes to discard is in the answer.
    Give(server, call.player, AmountOf(won.type, won.value), "kill chest", {}, &won.discard);
    answer.Add(ToTree(won));
  }
  return answer;
}

// The day is part of the name, so a booking under it blocks this gift until tomorrow.
std::string NextMatchToday(const GameServer& server) {
  return "next match " + Today(server);
}

// The bet for whoever has nothing left: neither coins for a match nor energy to fetch some with. Once a day.
int NextMatch(GameServer& server, PlayerAccount& player) {
  if (player.profile.energies > 0 || HasFreeEnergy(server, player)) return 0;
  int64_t bet = server.configuration.Bet(City(server, player).BankLevel());
  // With 80 coins and a bet of 100 this gives 100, a whole bet and not the missing 20.
  return player.profile.coins < bet && !server.players.WasBooked(player, NextMatchToday(server)) ? int(bet)
                                                                                                 : 0;
}

Json OfferedCoins(Call& call) {
  int coins = call.server.players.Load<FreeCoins>(call.player.id, FreeCoins::kept).coins;
  if (coins <= 0) coins = NextMatch(call.server, call.player);
  return coins > 0 ? Json(coins) : Json();
}

// Whatever the game names, it gets what was offered.
Json ClaimCoins(Call& call) {
  auto& players = call.server.players;
  int coins = players.Load<FreeCoins>(call.player.id, FreeCoins::kept).coins;
  std::string once;
  if (coins > 0) {
    // Emptying the record prevents a second claim, so once stays empty here; the daily gift relies
    // on its booking instead.
    players.Store(call.player.id, FreeCoins::kept, FreeCoins());
  } else {
    coins = NextMatch(call.server, call.player);
    once = NextMatchToday(call.server);
  }
  if (coins <= 0) throw Refusal("no coins are waiting");
  Give(call.server, call.player, {.coins = coins}, "free coins", once);
  return Json(coins);
}

}  // namespace

// Without an enabled timer the chest has no time limit; with one, start is included and end is
// not. A maxkills of 0 closes it, since otherwise it would be full for everybody.
bool IsKillChestOpen(const GameServer& server) {
  auto& chest = server.configuration.Values().killchest;
  auto& event = chest.timer;
  bool isRunning = !event.enable || (event.start <= server.Now() && server.Now() < event.end);
  return chest.enable && chest.maxkills > 0 && isRunning;
}

Feature GiftFeature(GameServer&) {
  return {{{"GET", NetworkConstant::killReward, ClaimKillChest},
           {"GET", NetworkConstant::FREE_REWARD_POPUP, OfferedCoins},
           {"POST", NetworkConstant::FREE_REWARD_CLAIM, ClaimCoins}},
          {},
          {}};
}
