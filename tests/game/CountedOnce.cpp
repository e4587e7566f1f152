/*
 * Checks that what costs or gives something is booked exactly once at the server, and that the
 * phone shows the same money, however the answer to the request is harmed on its way. Each deed in
 * a table brings its own preparation and its own act, and one parameterized test plays them all
 * under one kind of harm, then lets the server be heard again, asks once more where nothing was
 * booked and restarts the game. The tests at the table do the same for a match, where the
 * middleman is muted while the player acts.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/GameConfig.h"
#include "app/ScreenFlow.h"
#include "chests/ChestRequests.h"
#include "match/LudoController.h"
#include "match/online/UndoHolder.h"
#include "match/setup/MatchOrder.h"
#include "net/InternetReachability.h"
#include "rewards/RewardRequests.h"
#include "social/SocialRequests.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

// What costs or gives something, once for each player here.
struct Deed {
  const char* reason;   // as the server's ledger has it
  const char* request;  // none: it is asked for over the live connection
  // May be empty, so it is checked before it is called. It runs after the gems are booked and
  // before the phone fetches its profile, so what it changes at the server is on the phone when
  // the act begins.
  std::function<void(GameServer&, PlayerAccount&)> prepare;
  std::function<void(Driver&)> act;
};

// Bookings made directly at the server are unknown to the phone until it fetches the profile. The
// second played afterwards gives the answer time to arrive; without it the sums would differ
// before anything was tested.
void ShowProfile(Driver& game) {
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(1);
}

const std::vector<Deed> kDeeds = {
    {"another goal",
     NetworkConstant::updateGoal,
     {},
     [](Driver& game) { game.In([] { RewardRequests::Instance()->ResetGoalWithID(0, 1, 5); }); }},
    {"chest slot",
     NetworkConstant::PurchaseSlot,
     {},
     [](Driver& game) {
       game.In(
           [] { ChestRequests::Instance()->PurchaseSlot(TheConfig().iap.chestSlotUnlockPacks.at(0), {}); });
     }},
    {"free energy", NetworkConstant::claim_free_energy_rewards,
     [](GameServer& server, PlayerAccount& player) {
       // Books the negative of the present balance, so none is left whatever the player began
       // with: 5 energies are followed by a booking of -5.
       server.players.Book(player, {.energies = -player.profile.energies}, "test");
     },
     [](Driver& game) { game.In([] { RewardRequests::Instance()->ClaimFreeEnergyRewards("none"); }); }},
    {"update to 1.0.0",
     NetworkConstant::claim_app_update_rewards,
     {},
     [](Driver& game) {
       game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::WHATS_NEW); });
       game.Play(12);
       game.Tap("laterBtn");
     }},
    {"referral", NetworkConstant::claim_referral_reward,
     [](GameServer& server, PlayerAccount& player) {
       server.database.Change("INSERT INTO referrals VALUES(?, 'somebody', 0, 100, 100)", {player.id});
     },
     [](Driver& game) {
       // On the second asking the button may be there already; the list is fetched only when it
       // isn't.
       if (!game.Shows("BtnClaim"))
         game.In([] { SocialRequests::Instance()->GetReferANdEarnReferalListData(); });
       game.Tap("BtnClaim");
     }},
};

class CountedOnce : public testing::TestWithParam<Middleman::Harm> {};

TEST_P(CountedOnce, WhateverBecomesOfTheAnswer) {
  for (auto& deed : kDeeds) {
    SCOPED_TRACE(deed.reason);
    FarServer far;
    std::string id;
    // Looks the player up anew at each call, so it tells the ledger's present state. It holds id
    // by reference and may only be called once NewPlayer has filled it.
    auto times = [&] { return far.server.players.TimesBooked(*far.server.players.Find(id), deed.reason); };
    auto expectSame = [&](Driver& game, const char* when) {
      EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, id)) << when;
      // None or one are both fine as long as the outcome is open. Exactly one is demanded after
      // the deed was asked for again.
      EXPECT_LE(times(), 1) << when;
    };
    {
      Driver game(far.phone);
      id = NewPlayer(game);
      game.Until([] { return InternetReachability::Instance()->IsLive(); });
      game.Play(3);
      auto player = *far.server.players.Find(id);
      far.server.players.Book(player, {.gems = 200}, "test");
      if (deed.prepare) deed.prepare(far.server, player);
      ShowProfile(game);
      // Set only now, so that signing up and fetching the profile go through unharmed.
      far.middleman.only = deed.request;
      far.middleman.harm = GetParam();
      deed.act(game);
      game.Play(20);
      expectSame(game, "once the phone has given up");
      far.middleman.harm = Middleman::Harm::None;
      game.Play(15);
      expectSame(game, "when the server is heard again");
      // Whoever doesn't have it yet asks once more.
      if (!times()) deed.act(game);
      game.Play(5);
      expectSame(game, "asked for again");
      EXPECT_EQ(times(), 1);
    }
    // The first driver has ended with its block, while the server and the phone's data live on in
    // far. This one is therefore the same player starting the game again.
    Driver game(far.phone);
    EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
    game.Play(10);
    expectSame(game, "after a restart");
  }
}
INSTANTIATE_TEST_SUITE_P(Of, CountedOnce,
                         testing::Values(Middleman::Harm::Late, Middleman::Harm::Unheard,
                                         Middleman::Harm::Fails, Middleman::Harm::Doubled));

// Over the live connection an answer gets lost while the request counts.
struct CountedAtTheTable : testing::Test, FarServer {
  CountedAtTheTable() {
    id = NewPlayer(game);
    game.Until([] { return InternetReachability::Instance()->IsOnline(); });
    game.Play(2);
    auto player = *server.players.Find(id);
    server.players.Book(player, {.coins = 5000, .gems = 200}, "test");
    ShowProfile(game);
  }
  // The server hears what is done, but isn't heard for a while.
  void Lose(bool isLost, const std::function<void()>& act) {
    middleman.isMute = isLost;
    act();
    game.Play(isLost ? 8 : 2);
    middleman.isMute = false;
    game.Until([] { return InternetReachability::Instance()->IsOnline(); });
    game.Play(5);
  }
  int Times(const char* reason) { return server.players.TimesBooked(*server.players.Find(id), reason); }
  // Bricks are booked when the match is over.
  void ExpectSame() {
    Money shown = MoneyShown(game), atServer = MoneyAt(server, id);
    EXPECT_EQ(shown.coins, atServer.coins);
    EXPECT_EQ(shown.gems, atServer.gems);
  }
  // The base FarServer is built before the members, so phone exists when the driver takes it, and
  // it is still there when the driver goes.
  Driver game{phone};
  std::string id;
};

struct CountedPowerUp : CountedAtTheTable, testing::WithParamInterface<const char*> {};

TEST_P(CountedPowerUp, ComesWithTheNextTap) {
  game.In([] { MatchOrder::From(GetParam())->Begin(); });
  // In the first round the answer is lost, in the second it is heard. The payment must be counted
  // once after either: the second tap brings what was already paid for and isn't booked again.
  for (bool isLost : {true, false}) {
    ASSERT_TRUE(game.Until([] {
      auto ludo = LudoController::Instance();
      return ludo && ludo->Machine().Is(LudoStateType::DiceInputState) && TheBoard().IsOwnTurn();
    }));
    game.Play(0.1);
    Lose(isLost, [&] {
      game.Tap("btnPowerUp");
      game.Play(0.5);
      game.Tap("low");
    });
    EXPECT_EQ(Times("a power-up of the dice"), 1);
    ExpectSame();
    if (game.Text("txtPowerUpCount") == "2") return;  // online the next sync tells, too
  }
  ADD_FAILURE() << "paid, but not to be seen";
}
INSTANTIATE_TEST_SUITE_P(In, CountedPowerUp, testing::Values("pass,2,computer", "online,2"));

TEST_F(CountedAtTheTable, BetRollAndGift) {
  Lose(true, [&] { game.In([] { MatchOrder::From("online,2,quick")->Begin(); }); });
  ASSERT_TRUE(
      game.Until([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; }));
  EXPECT_EQ(Times("bet"), 1);
  auto undo = [] { return UndoHolder::Instance(); };
  auto ownRoll = [&] {
    return TheBoard().IsOwnTurn() && undo()->IsUndoTimerRunning() &&
           LudoController::Instance()->Machine().Is(LudoStateType::TokenInputState);
  };
  // Two rolls are taken back, the free one with its answer heard and the next with its answer
  // lost, so the ledger must hold one booking for the two taps.
  for (bool isLost : {false, true}) {  // the first one is free
    ASSERT_TRUE(PlayUntil(game, ownRoll));
    Lose(isLost, [&] { game.Tap("btUndo"); });
  }
  EXPECT_EQ(Times("a roll taken back"), 1);
  ExpectSame();
  Lose(true, [&] {
    game.Tap("btnGift");
    game.Tap("list/GiftItem(Clone)/btnGift");
  });
  EXPECT_EQ(Times("gift"), 1);
  ExpectSame();
}

}  // namespace
