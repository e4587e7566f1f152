/*
 * Plays through the treasure event, a row of gifts taken one after another, and compares the money
 * on the phone with the money in the server's books. Order starts the event on the server, Open
 * brings the offer to the phone, and FirstGift reads what the next tap should bring. The server's
 * account decides what was really given; the phone has to arrive at the same sum, also when
 * answers come late, another phone was quicker or the game ends too early.
 */
#include "server/Treasure.h"

#include <gtest/gtest.h>

#include "app/AddressableDownloadController.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "chests/ChestRequests.h"
#include "chests/TreasureOffer.h"
#include "menu/LastMatch.h"
#include "server/Operator.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

struct TreasureEvent : testing::Test {
  FarServer far;
  std::string player;

  void Order() {
    std::string answer;
    // A failure here ends only this helper; the test that called it goes on.
    ASSERT_TRUE(Operator(far.data + "/server", ASSETS).Do({"treasure"}, answer)) << answer;
  }
  void Open(Driver& game) {
    game.In([] { ChestRequests::Instance()->GetTreasureIAPData(); });
    game.Tap("Btn_IAPEvent");
    game.Play(1);
  }
  Money FirstGift(Driver& game) {
    return game.In([] {
      // Reads the phone's own copy of the offer, whose first entry is the gift that can be taken
      // now. It has to be read before the tap, because the row moves up afterwards.
      auto& gift = OfPlayer<TreasureOffer>().treasureIAPData.data.AS.at(0).V;
      return Money{.coins = gift.C, .gems = gift.G, .energies = gift.E};
    });
  }
};

TEST_F(TreasureEvent, EveryGiftArrivesOnceAndThenItIsOver) {
  Driver game(far.phone);
  player = NewPlayer(game);
  game.Play(2);
  EXPECT_FALSE(game.Shows("Btn_IAPEvent"));
  Order();
  Open(game);
  // Only claims can be harmed, so the other requests still get through while harm is set.
  far.middleman.only = NetworkConstant::treasureClaimEvent;
  for (int gift = 0; gift < 12; ++gift) {
    SCOPED_TRACE(gift);
    // Taken from the server just before each tap, so a gift booked twice shows up in its own round
    // and not only in the final sum.
    Money expected = MoneyAt(far.server, player);
    expected += FirstGift(game);
    // Now and then an answer gets lost: whatever it was, it isn't given twice.
    if (gift % 5 == 1) far.middleman.harm = Middleman::Harm::Late;
    game.Tap("freeButton");
    game.Play(2);
    far.middleman.harm = Middleman::Harm::None;
    EXPECT_TRUE(game.Until([&] { return MoneyShown(game) == expected; }));
    EXPECT_EQ(MoneyAt(far.server, player), expected);
    game.Play(2);
  }
  EXPECT_TRUE(game.Shows("over"));
  game.Tap("closeBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("Btn_IAPEvent"); }));
}

TEST_F(TreasureEvent, WhatAnotherPhoneHasTakenIsNotTakenForTheNext) {
  Driver game(far.phone);
  player = NewPlayer(game);
  Order();
  Open(game);
  // Counts one gift as claimed behind the phone's back and without paying it out. The phone still
  // shows the old row, so its next claim must be refused and leave the money as it was.
  auto treasure = far.server.players.Load<Treasure>(player, Treasure::kept);
  ++treasure.claimed;
  far.server.players.Store(player, Treasure::kept, treasure);
  Money before = MoneyAt(far.server, player);
  game.Tap("freeButton");
  EXPECT_TRUE(game.Until([&] { return game.Text("txtMessage") == "This has just changed. Look again!"; }));
  EXPECT_EQ(MoneyAt(far.server, player), before);
  // The refusal has brought the row up to date, so this is the following gift and the second tap
  // must pay exactly that.
  Money next = FirstGift(game);
  game.Tap("freeButton");
  game.Play(3);
  before += next;
  EXPECT_EQ(MoneyAt(far.server, player), before) << "the row has moved up";
}

TEST_F(TreasureEvent, WhoLeavesAfterTheTapHasTheGift) {
  {
    // The block ends this game right after the tap, without any time to play in between; the
    // second driver then starts on the same phone.
    Driver game(far.phone);
    player = NewPlayer(game);
    Order();
    Open(game);
    game.Tap("freeButton");
  }
  Driver game(far.phone);
  WhoIsAtHome(game);
  game.Play(3);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player));
  Open(game);
  EXPECT_EQ(game.In([] { return OfPlayer<TreasureOffer>().treasureIAPData.data.CS.CSL; }), 2);
}

TEST_F(TreasureEvent, BringsItsPictures) {
  Driver game(far.phone);
  player = NewPlayer(game);
  Order();
  Open(game);
  auto event = game.In([] { return TheConfig().IapTreasure; });
  // The three box pictures share one prefix and differ in the number from 0 to 2.
  for (auto& key : {event.IAPTreasure_Icon, event.IAPTreasure_Header, event.Box_ + "0.png",
                    event.Box_ + "1.png", event.Box_ + "2.png"}) {
    SCOPED_TRACE(key);
    auto status = [&] { return AddressableDownloadController::Instance()->GetDownloadStatus(key); };
    EXPECT_TRUE(game.Until([&] { return status() == DownloadStatus::Downloaded; }));
  }
}

TEST_F(TreasureEvent, ComesByItselfAfterSomeMatches) {
  Driver game(far.phone);
  player = NewPlayer(game);
  game.Play(3);
  Order();
  // Fetches the offer as Open does but doesn't tap the button, so a popup seen here has come by
  // itself.
  auto ask = [&] {
    game.In([] { ChestRequests::Instance()->GetTreasureIAPData(); });
    game.Play(2);
    return game.Shows("IAPTreasurePopUp(Clone)");
  };
  EXPECT_FALSE(ask());
  game.In([] { TheLastMatch().onlineGamesPlayedCount = 2; });
  EXPECT_TRUE(ask());
  game.Tap("closeBtn");
  game.Play(1);
  EXPECT_FALSE(ask()) << "once is enough";
}

}  // namespace
