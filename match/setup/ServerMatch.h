#pragma once

#include "match/TablePayloads.h"

struct LobbiesModelData;

// What the server sends of a match that a `MatchOrder` has begun, or that runs there already.

// The local player's seat among those that the server lists; null for who doesn't sit there.
const PlayerJoinedData* OwnSeat(const std::vector<PlayerJoinedData>& players);
// Who sits at the table, and what the local player may take back.
void SetPlayerJoidData(const std::vector<PlayerJoinedData>& players);
// The lobby whose bet a match costs, among all that there are, not only those that the own bank opens. Null
// for one that isn't configured any more.
const LobbiesModelData* LobbyOf(EGameType type, EModeType mode, int lobbyId);
// The whole match as it stands: seats, position and turn.
void TakeOver(const GameSyncData& match);
// The same for one that begins, with what only its start tells.
void TakeOver(const StartGameData& start);
