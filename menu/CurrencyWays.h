#pragma once

#include <cstdint>

#include "menu/MenuPlans.h"
#include "net/Currencies.h"

// The ways to more of a currency, for whoever runs short of it.
namespace CurrencyWays {

// To the menu's home from any scene, and there to what is planned.
void GoToMenu(const MenuPlans& plans = {});

// Whether that way brings it to the player now.
bool IsOpen(Options way, InsufficientCurrencyType missing);
// Leads there, from any scene. False without a connection, which the player has then been told.
bool Go(Options way);
// Leads to the store's shelf with it; false as above. At a table it opens over the board.
bool Buy(InsufficientCurrencyType missing);
bool OpenStore(StoreScreenTabs page);
// Whether the player has enough for a bet. Where not, more coins are offered: over a board and where the last
// result has led only a few packs.
bool CanBet(int64_t coins);
void OfferCoinsFor(int64_t bet = 0);

// Once a day the server gives one energy to whoever has none; the small banks and their raids live on it.
bool CanHaveFreeEnergy();

}  // namespace CurrencyWays
