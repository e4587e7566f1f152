#include "city/AreaReward.h"

#include <algorithm>
#include <utility>

#include "app/OfPlayer.h"
#include "app/Unbuilt.h"
#include "chests/ChestReveal.h"
#include "chests/OpenedChest.h"
#include "city/MapAPIController.h"
#include "net/Purse.h"

namespace {

constexpr const char* kHeld = "area reward";

}  // namespace

void BookAreaReward() {
  auto& given = OfPlayer<PlayersCity>().lastUpgradeBuildingResponse.areaCompRew.CUR;
  Money won = MoneyOf(given);
  if (given.discardEnergies) won.energies = 0;
  if (won != Money()) Of<Purse>().BookAndHold(kHeld, won);
}

void CountAreaReward() {
  Of<Purse>().Release(kHeld);
}

void ShowAreaReward(HandlerOf<> then) {
  auto reward = std::exchange(OfPlayer<PlayersCity>().lastUpgradeBuildingResponse, {}).areaCompRew;
  bool isEquipped =
      std::ranges::any_of(reward.CA, [](auto& card) { return card.RC == CardRewardCategory::Card; });
  if (isEquipped) Unbuilt("GachaSystem.CreateGachaCards");
  ChestReveal{.won = MoneyOf(reward.CUR),
              .held = kHeld,
              .chest = "gift",
              .title = "business.city-finished",
              .isEnergyDiscarded = reward.CUR.discardEnergies,
              .then = std::move(then)}
      .Show();
}
