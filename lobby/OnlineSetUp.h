#pragma once

#include <vector>

#include "lobby/TablePayloads.h"

// What every online match takes over from the server before its board is laid: at its start, after a rematch
// and whenever it is synchronised.

// The local player's seat among those that the server lists; null for who doesn't sit there.
const PlayerJoinedData* OwnSeat(const std::vector<PlayerJoinedData>& players);
// Who plays, and what the local player may take back.
void SetPlayerJoidData(const std::vector<PlayerJoinedData>& players);
// A match that begins, whole.
void SetUpStart(const StartGameData& start);
