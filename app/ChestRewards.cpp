/*
 * Carries a reward's four currency amounts over into a Money.
 */
#include "app/ChestRewards.h"

#include "net/Purse.h"

Money MoneyOf(const GacahCurrency& given) {
  return {.coins = given.C, .gems = given.G, .bricks = given.B, .energies = given.E};
}
