#pragma once

#include "server/Players.h"
#include "server/TableState.h"

class GameServer;

// A won match brings a chest, if there is a free slot for it. Answers its type, or -1.
int WinChest(GameServer& server, const PlayerAccount& player, const LobbiesModelData& lobby, int place);
