#pragma once

#include "chests/ChestRewards.h"
#include "net/Purse.h"

// All of a reward that flies to the counters.
Money MoneyOf(const GacahCurrency& given);

// The server has opened a chest, however it was come by: the purse books what was in it, and the reveal hands
// it over. Its look is that of its type, if no other is named.
void RevealChest(const OpenChestResponse& opened, const std::string& look = {});
