#pragma once

#include <functional>

#include "menu/MenuPlans.h"
#include "net/Currencies.h"

// Where a player who runs short of a currency can go for more. The room there says it in its .cpp, as it does
// for its popups in the queue:
//
//   const InCurrencyWays goals{{.way = Options::DailyGoal,
//                               .go = [](auto) { CurrencyWays::GoToMenu({.openDailyGoals = true}); },
//                               .isOpen = [](auto missing) { return OfPlayer<Goals>().Bring(missing); }}};
struct CurrencyWay {
  using Missing = InsufficientCurrencyType;
  Options way;
  std::function<void(Missing)> go;  // from any scene
  // Whether it brings that to the player now.
  std::function<bool(Missing)> isOpen = [](Missing) { return true; };
  // Whether what it leads to stands already; else the player comes to its building site.
  std::function<bool()> isBuilt = [] { return true; };
};
struct InCurrencyWays {
  InCurrencyWays(CurrencyWay way);
};

namespace CurrencyWays {

bool IsOpen(Options way, InsufficientCurrencyType missing);
bool IsBuilt(Options way);
// Leads there. False without a connection, which the player has then been told.
bool Go(Options way, InsufficientCurrencyType missing = InsufficientCurrencyType::Coins);
// To the store's shelf with it.
inline bool Buy(InsufficientCurrencyType missing) {
  return Go(Options::Store, missing);
}

// To the menu's home from any scene, and there to what is planned.
void GoToMenu(const MenuPlans& plans = {});

}  // namespace CurrencyWays
