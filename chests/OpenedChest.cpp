#include "chests/OpenedChest.h"

#include <algorithm>

#include "app/Unbuilt.h"
#include "chests/ChestLook.h"
#include "chests/ChestReveal.h"

Money MoneyOf(const GacahCurrency& given) {
  return {.coins = given.C, .gems = given.G, .bricks = given.B, .energies = given.E};
}

void RevealChest(const OpenChestResponse& opened, const std::string& look) {
  Money won = MoneyOf(opened.CUR), booked = won;
  if (opened.CUR.discardEnergies) booked.energies = 0;
  std::string held = "chest " + opened.CID;
  if (booked != Money()) Of<Purse>().BookAndHold(held, booked);
  bool hasItems =
      std::ranges::any_of(opened.CA, [](auto& card) { return card.IT == CardItemType::Inventory; });
  if (hasItems) Unbuilt("GachaSystem.CreateGachaCards");
  ChestReveal{.won = won,
              .held = held,
              .chest = look.empty() ? ChestLook(opened.CHT) : look,
              .title = look.empty() ? ChestName(opened.CHT) : "rewards.you-won",
              .isEnergyDiscarded = opened.CUR.discardEnergies}
      .Show();
}
