/*
 * Offers players who are short of coins two ways to get some in the city: collecting from the bank
 * and raiding. GoToCity notes the wanted option in CityPlans before it opens anything, so that the
 * map finds it on arrival.
 */
#include "city/CityPlans.h"

#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "city/City.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "menu/CurrencyWays.h"
#include "net/PlayerProfile.h"

namespace {

void GoToCity(Options way) {
  OfPlayer<CityPlans>().option = way;
  if (IsIn(EScene::Menu)) {
    OfPlayer<MenuPlans>() = {.openCity = true};
    return EventManager::Instance()->ExecuteEvent(EMenuUI::OPENPLANNED);
  }
  // Already on the map, the plan is opened directly; from any scene other than the menu the map is
  // loaded first.
  if (auto map = MapSceneController::Instance()) return map->OpenPlanned();
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
}

bool CanRaid() {
  return City::HasBank() && (ThePlayer().energies > 0 || City::CanHaveFreeEnergy());
}

constexpr auto kCoins = InsufficientCurrencyType::Coins;
const InCurrencyWays bank{
    {.way = Options::BankCollection,
     .go = [](auto) { GoToCity(Options::BankCollection); },
     .isOpen = [](auto missing) { return missing == kCoins && City::BankHavingCoinsToCollect(); }}};
// isOpen asks for a bank and energy but not for the ship, which isBuilt reports separately; the
// same option also leads to the ship's building site.
const InCurrencyWays raid{{.way = Options::RaidNeighbours,
                           .go = [](auto) { GoToCity(Options::RaidNeighbours); },
                           .isOpen = [](auto missing) { return missing == kCoins && CanRaid(); },
                           .isBuilt = City::CanRaidIsPossible}};

}  // namespace
