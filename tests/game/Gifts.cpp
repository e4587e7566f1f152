#include <gtest/gtest.h>

#include "menu/PopupOrderManager.h"
#include "net/LoginManager.h"
#include "rewards/RewardRequests.h"
#include "server/FreeCoins.h"
#include "tests/driver/NewPlayer.h"

namespace {

struct Gifts : testing::Test {
  void SetUp() override { id = NewPlayer(game); }
  PlayerAccount Account() { return *game.Server().players.Find(id); }
  void ComeHome() {
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(1);
    game.In([] { PopupOrderManager::Instance()->AddPopupsToList(); });
  }
  bool Agrees() {
    return game.Until([&] { return ThePlayer().coins == Account().profile.coins; });
  }
  void FillChest() {
    auto player = Account();
    player.profile.dailyKills = game.Server().configuration.Values().killchest.maxkills;
    game.Server().players.Save(player);
  }
  Driver game;
  std::string id;
};

TEST_F(Gifts, AFullChestOfCapturesOpensByItselfAndOnce) {
  int64_t coins = Account().profile.coins;
  FillChest();
  ComeHome();
  while (!game.Shows("claimBtn")) {
    game.Tap("ChestReveal(Clone)/panel/touch");
    game.Play(0.5);
  }
  EXPECT_EQ(Account().profile.dailyKills, 0);
  EXPECT_GE(Account().profile.coins, coins + 200);
  EXPECT_LE(Account().profile.coins, coins + 500);
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins);
  game.Tap("claimBtn");
  EXPECT_TRUE(Agrees());
  ComeHome();
  game.Play(3);
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
}

TEST_F(Gifts, AChestThatAnotherPhoneHasOpenedIsForgotten) {
  FillChest();
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(1);
  auto player = Account();
  player.profile.dailyKills = 0;
  game.Server().players.Save(player);
  game.In([] { PopupOrderManager::Instance()->AddPopupsToList(); });
  EXPECT_TRUE(game.Until([] { return ThePlayer().dailyKills == 0; }));
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  EXPECT_TRUE(game.In([] { return !PopupOrderManager::Instance()->Head(); }));
}

TEST_F(Gifts, GivenCoinsAreCollectedOnceAlsoAfterALostAnswer) {
  int64_t coins = Account().profile.coins;
  for (bool wasLost : {false, true}) {
    game.Server().players.Store(id, FreeCoins::kept, FreeCoins{500});
    game.In([] { RewardRequests::Instance()->FetchFreeRewardAvailability(); });
    ASSERT_TRUE(game.Until([&] { return game.Text("coinAmountLabel") == "500"; }));
    if (wasLost) {
      game.Server().players.Store(id, FreeCoins::kept, FreeCoins());
      auto player = Account();
      game.Server().players.Book(player, {.coins = 500}, "free coins");
    }
    game.Tap("claimButton");
    EXPECT_TRUE(game.Until([&] { return !game.Shows("FreeReward(Clone)"); }));
    EXPECT_TRUE(Agrees());
    EXPECT_EQ(Account().profile.coins, coins += 500);
  }
}

}  // namespace
