#pragma once

#include <string>

#include "base/Random.h"

class GameServer;

// Gives a new player a past: nothing yet, the first steps, an evening or years, as chance will have it. All
// of it is done through the server's own classes, which refuse what can't be: so there can be such an
// account. The server's clock is further by as much.
void GiveAPast(GameServer& server, const std::string& player, Random& random);
