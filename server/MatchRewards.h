#pragma once

#include "server/TableState.h"

class GameServer;

// Gives a seat what its match has brought and counts the match, once. Nobody gets anything before they have a
// place.
void RewardSeat(GameServer& server, TableState& table, int seat);
