#pragma once

// What the city has reached, for those outside it.
namespace City {

int GetBankLevel();  // 0 before the player has a bank
bool HasBank();      // before that nobody raids and nobody is raided
bool BankHavingCoinsToCollect();
bool CanRaidIsPossible();

}  // namespace City
