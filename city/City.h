#pragma once

// What the city has reached, for those outside it.
namespace City {

int GetBankLevel();  // 0 before the player has a bank
bool HasBank();      // before that nobody raids and nobody is raided
bool BankHavingCoinsToCollect();
bool CanRaidIsPossible();
// Once a day the server gives one energy to whoever has none; the small banks and their raids live on it.
bool CanHaveFreeEnergy();

}  // namespace City
