#pragma once

#include <cstdint>

// Whether the player has enough for a bet. Where not, more coins are offered: over a board and where the last
// result has led only a few packs.
bool CanBet(int64_t coins);
// The server says that they haven't, although this phone may think so.
void CantBet(int64_t coins);
