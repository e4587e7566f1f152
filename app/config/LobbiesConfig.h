/*
 * Plain records for the lobbies a player can join, their stakes and their rewards. RECORD repeats
 * the names of the fields, so a renamed field has to change in both places. The lookups by id live
 * in CLobbiesMode; the other structs only hold data.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

// What a match in a lobby gives; the lists are by place, the winner first.
struct RewardPrices {
  std::vector<int> bricks;
  std::vector<int> energies;
  int lobby_xp = 0;
  int bricks_per_kill = 0;
  int bricks_per_home = 0;
  RECORD(bricks, energies, lobby_xp, bricks_per_kill, bricks_per_home)
};

// One set of rewards for each size of match, from two to four players.
struct Rewards {
  RewardPrices twoPlayers;
  RewardPrices threePlayers;
  RewardPrices fourPlayers;
  RECORD(twoPlayers, threePlayers, fourPlayers)
};

// One bet lobby.
struct LobbiesModelData {
  int lobbyId = 0;
  std::string name;
  int betCoins = 0;
  Rewards rewards;
  bool IsLocked = false;
  int LockCoins = 0;
  RECORD(lobbyId, name, betCoins, rewards, IsLocked, LockCoins)
};

struct CLobbiesMode {
  // Optional, so a missing list differs from an empty one; the lookups return null for both.
  std::optional<std::vector<LobbiesModelData>> CLASSIC;
  std::optional<std::vector<LobbiesModelData>> QUICK;
  int MaxLobbyCap = 0;
  int MaxLobbySeen = 0;
  RECORD(CLASSIC, QUICK, MaxLobbyCap, MaxLobbySeen)

  // The first lobby with that id, or none.
  const LobbiesModelData* GetClassicLobbyDataByID(int lobbyId) const { return Find(CLASSIC, lobbyId); }
  // The result points into QUICK, so it is valid only until that list is changed or destroyed.
  const LobbiesModelData* GetQuickLobbyDataByID(int lobbyId) const { return Find(QUICK, lobbyId); }

 private:
  static const LobbiesModelData* Find(const std::optional<std::vector<LobbiesModelData>>& lobbies,
                                      int lobbyId) {
    if (!lobbies) return nullptr;
    // Goes by lobbyId, not by position; of two lobbies with the same id the earlier one is
    // returned.
    for (const LobbiesModelData& lobby : *lobbies)
      if (lobby.lobbyId == lobbyId) return &lobby;
    return nullptr;
  }
};

struct BankLevelsData {
  std::vector<int> levels;
  RECORD(levels)
};

// Divided by access first and by mode second: a private quick lobby is found through
// PRIVATE.QUICK.
struct ClassicLobbies {
  CLobbiesMode PUBLIC;
  CLobbiesMode PRIVATE;
  BankLevelsData BANKLEVELS;
  RECORD(PUBLIC, PRIVATE, BANKLEVELS)
};

// Here the lists sit directly under the access, without a CLobbiesMode and so without a lookup by
// id.
struct QuickLobbies {
  std::optional<std::vector<LobbiesModelData>> PUBLIC;
  std::optional<std::vector<LobbiesModelData>> PRIVATE;
  RECORD(PUBLIC, PRIVATE)
};

// The older tables of lobbies.
struct LobbiesModel {
  int lobby_id = 0;
  std::string name;
  int bet_coins = 0;
  int pool_coins = 0;
  std::vector<int> win_coins;
  std::vector<int> xpValues;
  int killXp = 0;
  int homeXp = 0;
  RECORD(lobby_id, name, bet_coins, pool_coins, win_coins, xpValues, killXp, homeXp)
};

struct LobbiesConfig {
  std::vector<LobbiesModel> lobbiesDatas2P;
  std::vector<LobbiesModel> lobbiesDatas4P;
  std::vector<LobbiesModel> PrivatelobbiesDatas;
  RECORD(lobbiesDatas2P, lobbiesDatas4P, PrivatelobbiesDatas)
};
