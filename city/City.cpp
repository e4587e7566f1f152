#include "city/City.h"

#include "app/Unbuilt.h"

int City::GetBankLevel() {
  Unbuilt("MapAPIController.bankData");
  return 0;
}

bool City::BankHavingCoinsToCollect() {
  Unbuilt("MapAPIController.bankData");
  return false;
}

bool City::CanRaidIsPossible() {
  Unbuilt("MapAPIController.shipData");
  return false;
}
