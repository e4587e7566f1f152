/*
 * Carries the chest for a finished city from the last building's answer to its opening. The chest
 * stays in lastUpgradeBuildingResponse until ShowAreaReward takes it out, and its money is held in
 * the purse under one key throughout.
 */
#include "city/AreaReward.h"

#include <utility>

#include "app/OfPlayer.h"
#include "chests/OpenedChest.h"
#include "city/PlayersCity.h"

namespace {

constexpr const char* kHeld = "area reward";

const OpenChestResponse& Chest() {
  return OfPlayer<PlayersCity>().lastUpgradeBuildingResponse.areaCompRew;
}
Money Brought() {
  Money won = MoneyOf(Chest().CUR);
  if (Chest().CUR.discardEnergies) won.energies = 0;
  return won;
}

}  // namespace

void BookAreaReward() {
  Of<Purse>().BookAndHold(kHeld, Brought());
  UpadteInventoryCards(Chest());
}

void CountAreaReward() {
  Of<Purse>().Release(kHeld);
}

void RecallAreaReward() {
  auto& city = OfPlayer<PlayersCity>();
  // A chest already known here is kept; an empty CID means there is none.
  if (Chest().CID.empty() && city.mapUserData) city.lastUpgradeBuildingResponse = city.mapUserData->lastBuilt;
}

void ShowAreaReward(HandlerOf<> then) {
  // Has to come before the exchange below, which empties the response that Brought reads.
  Of<Purse>().Hold(kHeld, Brought());  // so that it can fly, also where it was counted before
  auto& city = OfPlayer<PlayersCity>();
  ChestReveal reveal = RevealOf(std::exchange(city.lastUpgradeBuildingResponse, {}).areaCompRew);
  reveal.held = kHeld;
  reveal.chest = "gift";
  reveal.title = "business.city-finished";
  reveal.then = std::move(then);
  reveal.Show();
}
