#include "city/AreaReward.h"

#include <utility>

#include "app/OfPlayer.h"
#include "chests/OpenedChest.h"
#include "city/PlayersCity.h"

namespace {

constexpr const char* kHeld = "area reward";

}  // namespace

void BookAreaReward() {
  auto& reward = OfPlayer<PlayersCity>().lastUpgradeBuildingResponse.areaCompRew;
  Money won = MoneyOf(reward.CUR);
  if (reward.CUR.discardEnergies) won.energies = 0;
  if (won != Money()) Of<Purse>().BookAndHold(kHeld, won);
  UpadteInventoryCards(reward);
}

void CountAreaReward() {
  OfPlayer<PlayersCity>().lastUpgradeBuildingResponse = {};
  Of<Purse>().Release(kHeld);
}

void ShowAreaReward(HandlerOf<> then) {
  auto& city = OfPlayer<PlayersCity>();
  ChestReveal reveal = RevealOf(std::exchange(city.lastUpgradeBuildingResponse, {}).areaCompRew);
  reveal.held = kHeld;
  reveal.chest = "gift";
  reveal.title = "business.city-finished";
  reveal.then = std::move(then);
  reveal.Show();
}
