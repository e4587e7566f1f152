#pragma once

#include "engine/core/Operation.h"

// The chest for a finished city. The last building has brought it; the player sees it come in the book of
// cities.

// The last building stands: the purse has the reward, but no counter shows it before the chest opens.
void BookAreaReward();
// The player goes elsewhere first: the counters show it now. The chest still opens when they come.
void CountAreaReward();
// Before the city is celebrated. If the game was closed since, only the server still knows the chest.
void RecallAreaReward();
// Opens the chest, once. Without one `then` is called at once.
void ShowAreaReward(HandlerOf<> then);
