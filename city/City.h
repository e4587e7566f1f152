#pragma once

// What the city has reached, for those outside it.
namespace City {

int GetBankLevel();
bool BankHavingCoinsToCollect();
bool CanRaidIsPossible();

}  // namespace City
