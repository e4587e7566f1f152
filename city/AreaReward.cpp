#include "city/AreaReward.h"

#include <algorithm>
#include <utility>

#include "app/OfPlayer.h"
#include "app/Unbuilt.h"
#include "city/MapAPIController.h"
#include "net/Purse.h"
#include "rewards/ChestReveal.h"

void ShowAreaReward(HandlerOf<> then) {
  auto reward = std::exchange(OfPlayer<PlayersCity>().lastUpgradeBuildingResponse, {}).areaCompRew;
  bool isEquipped =
      std::ranges::any_of(reward.CA, [](auto& card) { return card.RC == CardRewardCategory::Card; });
  if (isEquipped) Unbuilt("GachaSystem.CreateGachaCards");
  auto& given = reward.CUR;
  Money won{.coins = given.C, .gems = given.G, .bricks = given.B, .energies = given.E};
  // They have had it since the last building stood. Now they see it come.
  constexpr const char* kHeld = "area reward";
  if (Of<Purse>().CanPay(won)) Of<Purse>().Hold(kHeld, won);
  ChestReveal{.won = won,
              .held = kHeld,
              .chest = "violet",
              .title = "business.city-finished",
              .isEnergyDiscarded = given.discardEnergies,
              .then = std::move(then)}
      .Show();
}
