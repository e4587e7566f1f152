#pragma once

#include "app/EventKeys.h"

// Leads to that page of the store, from any scene. At a table a few packs open over the board.
void OpenStore(StoreScreenTabs page);
