/*
 * Compares the money on the player's counters with the balances at the server, through matches,
 * broken connections, restarts and a change of player. A purse shows the last known balance less
 * what is held, so an amount the server has already booked can stay unseen until its moment, and a
 * price can disappear early. The long first test checks this from the outside; the others call
 * Purse directly or disturb the order in which news arrives.
 */
#include "net/Purse.h"

#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/rules/Earnings.h"
#include "match/setup/MatchOrder.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

constexpr int kBet = 100, kReward = 5;  // of the first lobby, and for an update

// Like Found and IsHome, this reads the running game's singletons, so it is called from inside
// Until or PlayUntil.
bool IsOver() {
  return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen";
}
void AskForTheProfile(Driver& game) {
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(0.5);
}

bool IsHome(Driver& game) {
  return game.Shows("MainMenuScreen") && CBestHttpNetworkManager::Instance()->IsConnected();
}
void BreakTheLine() {
  auto socket = CSocketHandler::Instance()->socketObj;
  socket->Disconnect();
  // The handler is called by hand, so that the game notices the loss and connects again.
  socket->onDisconnect("the line broke");
}
// Bricks the own seat has found in this match. Until the result they come on top of the server's
// balance; afterwards they are part of it.
int Found() {
  return FoundBricks(TheBoard().OwnSeat(), TheMatch().SelectedLobbyReward());
}

TEST(Purse, TheCountersAgreeWithTheServerOnTheWholeRoad) {
  Driver host;
  // Three games use this directory one after another, each closed by its block before the next
  // opens it.
  Start phone{.data = host.Data() + "/phone", .servers = host.ServersFile(), .loop = &host.TheLoop()};
  auto owned = [&](Driver& game) {
    return MoneyAt(host.Server(), game.In([] { return ThePlayer().UserId(); }));
  };
  // Beside what the server has, the player sees what was found, and doesn't see what is held.
  auto expectSame = [&](Driver& game, const char* when, const Money& held = {}) {
    Money expected = owned(game);
    // With 1000 coins at the server and the bet of 100 held, 900 have to be shown.
    expected += -held;
    Money shown = MoneyShown(game);
    EXPECT_EQ(shown.coins, expected.coins) << when;
    EXPECT_EQ(shown.gems, expected.gems) << when;
    EXPECT_EQ(shown.bricks, expected.bricks) << when;
    EXPECT_EQ(shown.energies, expected.energies) << when;
  };
  Money last;
  {
    Driver game(phone);
    NewPlayer(game);
    ASSERT_TRUE(game.Until([&] { return IsHome(game); }));
    game.In([] { ThePlayer().IsRateUsShown = true; });  // who wins often would be asked at home
    game.Play(1);
    expectSame(game, "at home");
    game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::WHATS_NEW); });
    ASSERT_TRUE(game.Until([&] { return game.Shows("AfterUpdatePopUp(Clone)"); }));
    // The server has booked the gems already, but the counter must not give them away before
    // laterBtn.
    game.Play(5);
    expectSame(game, "while a reward is shown", {.gems = kReward});
    game.Tap("laterBtn");
    ASSERT_TRUE(game.Until([&] { return !game.Shows("AfterUpdatePopUp(Clone)"); }));
    expectSame(game, "with the reward");
    for (int match = 0; match < 4; ++match) {
      game.In([&] { MatchOrder::From(match % 2 ? "online,2,quick" : "online,2")->Begin(); });
      ASSERT_TRUE(game.Until([&] { return game.Shows("IngameOnlineSearchingScreen"); }));
      expectSame(game, "searching", {.coins = kBet});
      // The fetched balance still includes the bet, so the hold has to survive it.
      AskForTheProfile(game);
      expectSame(game, "searching, after a profile", {.coins = kBet});
      ASSERT_TRUE(game.Until([] { return LudoController::Instance()->gameStarted; }));
      // By now the server has taken the bet itself, so nothing is held any more.
      expectSame(game, "in the match");
      game.Tap("btnGift");
      game.Tap("list/GiftItem(Clone)/btnGift");
      ASSERT_TRUE(game.Until([&] { return !game.Shows("GiftScreen"); }));
      expectSame(game, "after a gift");
      PlayUntil(
          game, [] { return IsOver() || Found() > 2; }, 300);
      game.Play(2);  // what was found has landed
      int64_t seen = game.In([] { return ThePlayer().bricks; });
      game.In(BreakTheLine);
      game.Play(4);
      EXPECT_GE(game.In([] { return ThePlayer().bricks; }), seen) << "after a reconnection";
      // What has just been found may still be flying.
      EXPECT_TRUE(game.Until([&] {
        // Once the match is over, its bricks may already be in the balance, and the sum below
        // would count them twice.
        if (IsOver()) return true;
        int64_t bricks = ThePlayer().bricks;
        return bricks == owned(game).bricks + Found() &&
               game.Text("brickUI/amount") == std::to_string(bricks);
      })) << "after a reconnection";
      ASSERT_TRUE(PlayUntil(game, IsOver));
      game.Play(3);  // what was still flying has landed
      expectSame(game, "at the result");
      LeaveResult(game);
      game.Play(1);
      if (game.Shows("AdPage(Clone)")) game.Tap("btnClose");  // none follows right after another
      ASSERT_TRUE(game.Until([&] { return IsHome(game); }));
      game.Play(3);
      expectSame(game, "at home again");
    }
    last = owned(game);
  }
  {
    Driver game(phone);
    ASSERT_TRUE(game.Until([&] { return IsHome(game); }));
    game.Play(3);
    expectSame(game, "after a restart");
    std::string guest = game.In([] { return ThePlayer().UserId(); });
    game.In([] {
      // Nothing here releases this hold. If it outlived the logout, the next player would see 1000
      // coins too few.
      Of<Purse>().Hold("a reward of the first player", {.coins = 1000});
      EXPECT_TRUE(LoginManager::Instance()->LogoutClicked());
      EXPECT_EQ(ThePlayer().coins, 0);
      LoginScreen::Open();
    });
    game.Tap("BtnGoogleLogins");
    game.Tap("Amira");
    ASSERT_TRUE(game.Until([&] { return IsHome(game) && ThePlayer().UserId() != guest; }));
    game.Play(3);
    expectSame(game, "as somebody else");
    last = owned(game);
  }
  // From here on the numbers have to come from what the phone has saved.
  host.StopServer();
  {
    Driver game(phone);
    ASSERT_TRUE(game.Until([&] { return ThePlayer().coins == last.coins; })) << "without a server";
    EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), last.bricks);
  }
}

TEST(Purse, WhatIsHeldOutlivesBalancesAndGoesItemByItem) {
  Driver game;
  NewPlayer(game);
  game.Play(5);
  game.In([] {
    auto& purse = Of<Purse>();
    auto& player = ThePlayer();
    purse.Take({.coins = 1000, .gems = 50, .bricks = 7, .energies = 5});
    purse.Hold("reward", {.coins = 250});
    // A second hold of the same name replaces the first: 1100 less 300 is 800, not 1100 less 550.
    purse.Hold("reward", {.coins = 300});
    purse.Take({.coins = 1100});
    EXPECT_EQ(player.coins, 800) << "the later amount, once";
    EXPECT_EQ(player.gems, 50) << "what isn't named stays";
    // A balance that names the hold also ends it, so 900 is shown in full.
    purse.Take({.coins = 900}, "reward");
    EXPECT_EQ(player.coins, 900);

    // The balance grows to 1000 coins and 55 gems, but 900 and 50 stay visible. Of the 100 held
    // coins 60 are let go, then just the remaining 40; the gems wait for the release without an
    // amount, and repeating that does nothing.
    purse.BookAndHold("claim", {.coins = 100, .gems = 5});
    EXPECT_EQ(player.coins, 900);
    purse.Release("claim", {.coins = 60});
    EXPECT_EQ(player.coins, 960);
    purse.Release("claim", {.coins = 60});
    EXPECT_EQ(player.coins, 1000) << "never more than was held";
    EXPECT_EQ(player.gems, 50);
    purse.Release("claim");
    purse.Release("claim");
    EXPECT_EQ(player.gems, 55);

    purse.Hold("price", {.coins = 200});
    EXPECT_FALSE(purse.CanPay({.coins = 801}));
    // Booking the price ends its hold as well: 1000 less 200 is 800, not 600.
    purse.Book({.coins = -200}, "price");
    EXPECT_EQ(player.coins, 800);

    // A negative hold shows more than the balance: 7 and 3 are 10. It ends with the next balance
    // that names bricks, which already contains them, so 10 doesn't become 13.
    purse.Hold("found", {.bricks = -3});
    purse.ReleaseWithBalance("found");
    purse.Take({.coins = 800});
    EXPECT_EQ(player.bricks, 10) << "a balance of coins knows nothing of bricks";
    purse.Take({.bricks = 10});
    EXPECT_EQ(player.bricks, 10);

    purse.Hold("reward", {.coins = 5000});
    EXPECT_EQ(player.coins, 0) << "never below";
  });
}

TEST(Purse, WhatChangedWithoutAConnectionShowsWhenThatIsBack) {
  Driver game;
  std::string id = NewPlayer(game);
  game.Play(5);
  int64_t had = game.In([] { return ThePlayer().gems; });
  auto account = *game.Server().players.Find(id);
  // The game books nothing itself here; it has to learn of the missing gems after reconnecting.
  ASSERT_TRUE(game.Server().players.Book(account, {.gems = -5}, "an undo whose answer got lost"));
  game.In([] {
    auto socket = CSocketHandler::Instance()->socketObj;
    socket->Disconnect();
    socket->onDisconnect("the line broke");
  });
  EXPECT_TRUE(game.Until([&] { return ThePlayer().gems == had - 5; }));
}

// Its answer was lost, the profile told of it, and the second answer comes before the line counts as good.
TEST(Purse, WhatIsBookedTwiceAfterABadLineIsSetRight) {
  FarServer far;
  Driver game(far.phone);
  std::string id = NewPlayer(game);
  game.Play(5);
  far.middleman.health = HttpServer::Reply{503, "", {}, {}};
  EXPECT_TRUE(game.Until([] { return !InternetReachability::Instance()->IsReachable(); }));
  // The server knows nothing of these 250. Once the line is good again, the counter has to return
  // to the server's balance.
  game.In([] { Of<Purse>().Book({.coins = 250}); });
  game.Play(3);
  far.middleman.health.reset();
  EXPECT_TRUE(game.Until([&] { return MoneyShown(game) == MoneyAt(far.server, id); }));
}

// The server has answered for the profile before it granted something, but that answer arrives first.
TEST(Purse, AProfileThatCrossesAGrantDoesNotTakeItBack) {
  Driver game;
  NewPlayer(game);
  game.Play(5);
  int64_t granted = game.In([] { return ThePlayer().coins; }) + 250;
  bool isFirst = true;
  auto answer = [&](Call& call) {
    // Taken before the booking, so the answer carries the old balance although both sides already
    // have the 250. Only the first request grants; a later one returns the profile as it then is.
    Json before = ToTree(call.player.profile);
    if (std::exchange(isFirst, false)) {
      call.server.players.Book(call.player, {.coins = 250}, "a grant", "");
      game.In([] { Of<Purse>().Book({.coins = 250}); });
    }
    return before;
  };
  game.Server().Add({{{"GET", NetworkConstant::getUser, answer}}, {}, {}});
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Until([&] { return !isFirst; });
  // Three seconds are checked frame by frame, so that even a short dip of the counter fails.
  for (int i = 0; i < 90; ++i, game.Play(1 / 30.))
    ASSERT_EQ(game.In([] { return ThePlayer().coins; }), granted) << "after " << i << " frames";
}

}  // namespace
