#pragma once

#include "engine/core/Operation.h"

// Opens the chest that the city finished last has brought, once. Without one `then` is called at once.
void ShowAreaReward(HandlerOf<> then);
