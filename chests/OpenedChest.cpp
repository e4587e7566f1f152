#include "chests/OpenedChest.h"

#include <algorithm>

#include "app/Unbuilt.h"
#include "chests/ChestReveal.h"

Money MoneyOf(const GacahCurrency& given) {
  return {.coins = given.C, .gems = given.G, .bricks = given.B, .energies = given.E};
}

void RevealChest(const OpenChestResponse& opened, HandlerOf<> then) {
  Money won = MoneyOf(opened.CUR), booked = won;
  if (opened.CUR.discardEnergies) booked.energies = 0;
  std::string held = "chest " + opened.CID;
  if (booked != Money()) Of<Purse>().BookAndHold(held, booked);
  bool hasItems =
      std::ranges::any_of(opened.CA, [](auto& card) { return card.IT == CardItemType::Inventory; });
  if (hasItems) Unbuilt("GachaSystem.CreateGachaCards");
  ChestReveal{
      .won = won, .held = held, .isEnergyDiscarded = opened.CUR.discardEnergies, .then = std::move(then)}
      .Show();
}
