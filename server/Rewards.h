#pragma once

#include "account/LoginRecords.h"
#include "app/config/DailyRewardConfig.h"
#include "server/Players.h"

class GameServer;
struct levelUpReward;

// What the server gives, always from its own tables.

// The server's day, as what comes once a day is booked: "2024-02-29".
std::string Today(const GameServer& server);
// Milliseconds that are left of it.
int64_t UntilTomorrow(const GameServer& server);

int64_t RoomForEnergy(const GameServer& server, const PlayerAccount& player);
// Energy beyond the player's limit is dropped, and then `discard` is set. False when `once` was given before.
bool Give(GameServer& server, PlayerAccount& player, Balances gift, const std::string& reason,
          const std::string& once, bool* discard = nullptr);

// The coins that a player begins with: with the first bank, or at once where no tutorial leads there.
void GiveFirstCoins(GameServer& server, PlayerAccount& player);

// Rewards the day's first login, once the player is through the first tutorials. The streak tells today's
// place in the week of rewards until it is collected, then -1.
LoginStreakData DailyLogin(GameServer& server, PlayerAccount& player);
// The player has collected it.
void SeeDailyLogin(GameServer& server, const PlayerAccount& player);
// Whether a full chest for captured tokens can be opened now: it may belong to an event.
bool IsKillChestOpen(const GameServer& server);
// For the level that the player has just reached.
levelUpReward LevelReward(GameServer& server, PlayerAccount& player);
// For the first login with Facebook in an account's life.
std::optional<FbLoginReward> FacebookReward(GameServer& server, PlayerAccount& player);

// When and how often the player may turn the wheel, in their profile.
void TellSpins(GameServer& server, PlayerAccount& player);

// The store's offer to this player, in their profile: now and then there is another.
void TellStoreOffer(GameServer& server, PlayerAccount& player);

// A little for whoever has none left, once a day.
bool HasFreeEnergy(GameServer& server, const PlayerAccount& player);
bool GiveFreeEnergy(GameServer& server, PlayerAccount& player);

// An amount of the currency with that number, or that word, on the wire.
Balances AmountOf(int currency, int64_t amount);
Balances AmountOf(const std::string& currency, int64_t amount);
