/*
 * Empties a player's purse again and again to check that the server gives them the stake for one
 * match, that the free energy has to be claimed first, and that a second gift on the same day is
 * refused.
 */
#include "tests/server/Phone.h"

namespace {

struct Gifts : ServerTest {};

TEST_F(Gifts, WhoeverHasNothingLeftIsGivenTheNextMatchOnceADay) {
  Phone phone(*this);
  phone.Login();
  auto offer = [&] { return phone.Ask("GET", NetworkConstant::FREE_REWARD_POPUP).Int(); };
  auto lose = [&] {
    auto now = phone.Profile();
    auto player = *server->players.Find(now._userId);
    // Booking the negative of both balances leaves exactly zero, whatever was owned.
    server->players.Book(player, {.coins = -now.coins, .energies = -now.energies}, "test");
  };
  EXPECT_EQ(offer(), 0);
  lose();
  EXPECT_EQ(offer(), 0) << "there is a free energy first";
  phone.Ask("POST", NetworkConstant::claim_free_energy_rewards);
  lose();
  int64_t bet = offer();
  EXPECT_EQ(bet, server->configuration.Bet(1));
  phone.Ask("POST", NetworkConstant::FREE_REWARD_CLAIM);
  EXPECT_EQ(phone.Profile().coins, bet);
  lose();
  EXPECT_EQ(offer(), 0);
  phone.Ask("POST", NetworkConstant::FREE_REWARD_CLAIM);
  EXPECT_EQ(phone.status, 400);
}

}  // namespace
