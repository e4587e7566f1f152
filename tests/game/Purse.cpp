#include "net/Purse.h"

#include <gtest/gtest.h>

#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/LoginManager.h"
#include "net/SocketController.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

constexpr int kBet = 100;  // of the first lobby

bool IsOver() {
  return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen";
}
void AskForTheProfile(Driver& game) {
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(0.5);
}

TEST(Purse, TheCountersAgreeWithTheServerOnTheWholeRoad) {
  Driver host;
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  auto isHome = [](Driver& game) {
    return game.Shows("MainMenuScreen") && CBestHttpNetworkManager::Instance()->IsConnected();
  };
  auto owned = [&](Driver& game) {
    return host.Server().players.Find(game.In([] { return ThePlayer().UserId(); }))->profile;
  };
  // `waiting` is to be taken soon, and `found` to be given.
  auto expectSame = [&](Driver& game, const char* when, int64_t waiting = 0, bool found = false) {
    auto server = owned(game);
    game.In([&] {
      EXPECT_EQ(ThePlayer().coins, server.coins - waiting) << when;
      EXPECT_EQ(ThePlayer().gems, server.gems) << when;
      EXPECT_EQ(ThePlayer().energies, server.energies) << when;
      if (!found) {
        EXPECT_EQ(ThePlayer().bricks, server.bricks) << when;
      }
    });
  };
  PlayerProfileData last;
  {
    Driver game(phone);
    NewPlayer(game);
    ASSERT_TRUE(game.Until([&] { return isHome(game); }));
    game.Play(1);
    for (int match = 0; match < 4; ++match) {
      expectSame(game, "at home");
      game.In([&] { MatchOrder::From(match % 2 ? "online,2,quick" : "online,2")->Begin(); });
      ASSERT_TRUE(game.Until([&] { return game.Shows("IngameOnlineSearchingScreen"); }));
      expectSame(game, "searching", kBet);
      AskForTheProfile(game);
      expectSame(game, "searching, after a profile", kBet);
      ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
      expectSame(game, "in the match");
      game.Tap("btnGift");
      game.Tap("list/GiftItem(Clone)/btnGift");
      ASSERT_TRUE(game.Until([&] { return !game.Shows("GiftScreen"); }));
      expectSame(game, "after a gift");
      PlayUntil(game, IsOver, 100);
      game.In([] {
        auto socket = CSocketHandler::Instance()->socketObj;
        socket->Disconnect();
        socket->onDisconnect("the line broke");
      });
      game.Play(4);
      expectSame(game, "after a reconnection", 0, true);
      ASSERT_TRUE(PlayUntil(game, IsOver));
      game.Play(3);  // what was still flying has landed
      expectSame(game, "at the result");
      game.Tap("Menu_Btn");
      ASSERT_TRUE(game.Until([&] { return isHome(game); }));
      game.Play(3);
    }
    last = owned(game);
  }
  host.StopServer();
  {
    Driver game(phone);
    ASSERT_TRUE(game.Until([&] { return ThePlayer().coins == last.coins; })) << "without a server";
    EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), last.bricks);
  }
}

TEST(Purse, WhatIsHeldOutlivesBalancesAndGoesWithThePlayer) {
  Driver game;
  NewPlayer(game);
  game.In([] {
    auto& purse = Of<Purse>();
    purse.Take({.coins = 1000, .gems = 50});
    purse.Hold("reward", {.coins = 250});
    purse.Hold("reward", {.coins = 300});
    purse.Take({.coins = 1100, .gems = 50});
    EXPECT_EQ(ThePlayer().coins, 800) << "the later amount, once";
    purse.Take({.coins = 900}, "reward");
    EXPECT_EQ(ThePlayer().coins, 900);
    purse.Hold("reward", {.coins = 5000});
    EXPECT_EQ(ThePlayer().coins, 0) << "never below";
    purse.Empty();
    purse.Take({.coins = 10});
    EXPECT_EQ(ThePlayer().coins, 10);
  });
}

}  // namespace
