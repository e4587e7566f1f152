#include "chests/ChestReveal.h"

#include <gtest/gtest.h>

#include "app/GenericEconomyHeaderController.h"
#include "app/ScreenFlow.h"
#include "net/PlayerProfile.h"
#include "tests/driver/NewPlayer.h"

namespace {

struct Chest : testing::Test {
  void SetUp() override {
    id = NewPlayer(game);
    before = Coins();
  }
  // The server has answered.
  void Grant(const Money& won, const std::string& name = "chest") {
    auto& players = game.Server().players;
    auto player = *players.Find(id);
    players.Book(player, {won.coins, won.gems, won.bricks, won.energies}, "test");
    game.In([&] {
      Of<Purse>().BookAndHold(name, won);
      ChestReveal{.won = won, .held = name, .then = {ScreenFlow::Instance().get(), [this] { ++over; }}}
          .Show();
    });
  }
  void TapThrough() {
    while (!game.Shows("claimBtn")) {
      if (game.Shows("touch")) game.Tap("touch");
      game.Play(0.3);
    }
    game.Tap("claimBtn");
  }
  int64_t Coins() {
    return game.In([] { return ThePlayer().coins; });
  }
  Driver game;
  std::string id;
  int64_t before = 0;
  int over = 0;
};

TEST_F(Chest, ItsCardsComeOutOneByOneAndAllOfItFliesToTheCounters) {
  Grant({.coins = 1500, .gems = 10, .bricks = 20});
  EXPECT_EQ(Coins(), before);
  game.Until([&] { return game.Shows("info"); });
  game.Back();
  EXPECT_TRUE(game.Shows("ChestReveal(Clone)"));
  TapThrough();
  EXPECT_EQ(over, 0);
  EXPECT_TRUE(game.Until([&] { return over == 1 && !game.Shows("ChestReveal(Clone)"); }));
  EXPECT_EQ(Coins(), before + 1500);
}

TEST_F(Chest, AnEmptyOneIsOverAtOnceAndASecondOneWaitsForTheFirst) {
  Grant({});
  EXPECT_EQ(over, 1);
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  Grant({.coins = 5}, "first");
  Grant({.coins = 7}, "second");
  TapThrough();
  EXPECT_TRUE(game.Until([&] { return over == 2; }));
  EXPECT_EQ(Coins(), before + 5);
  TapThrough();
  EXPECT_TRUE(game.Until([&] { return over == 3; }));
  EXPECT_EQ(Coins(), before + 12);
}

TEST_F(Chest, WhoeverLeavesItHasItAllTheSame) {
  Grant({.coins = 100});
  game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  EXPECT_EQ(Coins(), before + 100);
}

}  // namespace
