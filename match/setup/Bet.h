#pragma once

#include <cstdint>

// Whether the player has enough for a bet. Where not, more coins are offered: over a board and where the last
// result has led only a few packs.
bool CanBet(int64_t coins);
void OfferCoinsFor(int64_t bet = 0);
