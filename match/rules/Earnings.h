#pragma once

#include <algorithm>

#include "app/config/LobbiesConfig.h"
#include "match/rules/Position.h"

// What a match costs and gives, as the phone shows it and the server pays it.

// Null for a lobby that isn't configured any more.
inline const LobbiesModelData* LobbyOf(const std::optional<ClassicLobbies>& all, EGameType type,
                                       EModeType mode, int lobbyId) {
  if (!all) return nullptr;
  auto& group = type == EGameType::PRIVATE ? all->PRIVATE : all->PUBLIC;
  if (mode == EModeType::QUICK) return group.GetQuickLobbyDataByID(lobbyId);
  return mode == EModeType::CLASSIC ? group.GetClassicLobbyDataByID(lobbyId) : nullptr;
}

inline const RewardPrices& PricesFor(const Rewards& lobby, int players) {
  return players == 2 ? lobby.twoPlayers : players == 3 ? lobby.threePlayers : lobby.fourPlayers;
}

// Whoever beats three others at a public table also wins police for their bank. After each match for two
// most would have no room for it.
constexpr bool BringsShield(int players) {
  return players == 4;
}

// The bricks that a seat has earned on its way: for kills, for tokens at home, and those that lay there. The
// player sees them at once; the server pays them with the seat's result.
inline int FoundBricks(const Seat& seat, const RewardPrices& prices) {
  int homes = int(std::ranges::count(seat.tokens, Track::kHome));
  return seat.bricks + seat.kills * prices.bricks_per_kill + homes * prices.bricks_per_home;
}
