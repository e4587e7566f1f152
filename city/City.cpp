/*
 * Answers questions about the player's city from the stored bank and ship data; as long as that
 * data is absent, the answers are 0 or false.
 */
#include "city/City.h"

#include "app/OfPlayer.h"
#include "city/PlayersCity.h"
#include "net/PlayerProfile.h"

int City::GetBankLevel() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  return bank ? bank->level : 0;
}

bool City::HasBank() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  return bank && bank->isBuilt;
}

bool City::BankHavingCoinsToCollect() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  return bank && bank->balance > 0;
}

bool City::CanRaidIsPossible() {
  auto& ship = OfPlayer<PlayersCity>().shipData;
  return ship && ship->isBuilt;
}

// Without bank data the level is 0, which the lower bound rules out.
bool City::CanHaveFreeEnergy() {
  constexpr int kLastSmallBank = 5;
  int level = GetBankLevel();
  return ThePlayer().energies == 0 && ThePlayer().claimFreeEnergy && level >= 1 && level <= kLastSmallBank;
}
