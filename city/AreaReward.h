#pragma once

#include "engine/core/Operation.h"

// The chest for a finished city. The last building has brought it; the player sees it come in the book of
// cities.

// Once an answer says what a building has brought. Until the chest opens no counter shows it.
void BookAreaReward();
// For those who go elsewhere first. It opens all the same when they come.
void CountAreaReward();
// Before the city is celebrated: whoever has closed the game since has it only from the server.
void RecallAreaReward();
// Opens it, once. Without one `then` is called at once.
void ShowAreaReward(HandlerOf<> then);
