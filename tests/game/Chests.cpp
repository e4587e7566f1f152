/*
 * Plays the chest places at home as a player meets them: unlocking, paying for haste, watching
 * videos, renting a place and buying in the store. Chests are mostly won directly on the server,
 * after which the phone fetches them. Harm chooses which request goes wrong and how, and most
 * tests then check that the reveal still comes, that phone and server agree on the money, and that
 * a payment was booked once. When one Driver goes and another is made on the same phone, the game
 * has been ended and started again with what the phone had stored. Hatching follows the loop's
 * clock, which Later can move on by hours.
 */
#include "server/Chests.h"

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "base/Milliseconds.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "chests/StoreChests.h"
#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/QuickTaps.h"
#include "tests/driver/TakeReward.h"
#include "tests/driver/WatchVideo.h"
#include "tests/driver/WinMatch.h"

namespace {

using GACHA::ChestState;
using Milliseconds::kHour, Milliseconds::kMinute;

// The chests as the player meets them, against a server whose answers can be lost.
struct ChestsTest : testing::Test {
  FarServer far;
  std::string player;

  // At home, with so many chests. The first one that anybody wins hatches in half a minute.
  void Begin(Driver& game, int chests) {
    player = NewPlayer(game);
    game.Play(2);
    LobbiesModelData lobby;
    lobby.lobbyId = 1;
    lobby.betCoins = 500;
    auto winner = *far.server.players.Find(player);
    while (chests--) Chests(far.server, winner).Win(lobby, 0);
    Fetch(game);
  }
  void Restart(Driver& game) {
    // Restarts nothing itself: it is called on a new Driver, waits for the home screen and gives
    // the game three seconds to take up what was left unfinished.
    game.Until([&] { return game.Shows("MainMenuScreen"); });
    game.Play(3);
  }
  static void Fetch(Driver& game) {
    game.In([] { ChestRequests::Instance()->FetchSlotData(); });
    game.Play(1);
  }
  void Later(Driver& game, int64_t milliseconds) {
    // Moves the clock that phone and server share, then fetches, so that the phone's chests are up
    // to date.
    far.loop.SetUtc(far.loop.UtcMilliseconds() + milliseconds);
    Fetch(game);
  }
  void Harm(const char* request, Middleman::Harm harm) {
    far.middleman.harm = harm;
    // When only is left empty, as some tests do afterwards, the harm strikes every request.
    far.middleman.only = request;
  }
  // For the second of two chests, with what happens to the request.
  void BuyHaste(Driver& game, Middleman::Harm harm) {
    // Returns right after the tap, with the harm still in force, so the caller decides how long it
    // lasts.
    Begin(game, 2);
    TapSlot(game, 1);
    Harm(NetworkConstant::OpenChest, harm);
    game.Tap("OpenNow");
  }

  // To the end, but the server doesn't hear of it, and the game has just given up.
  void WatchUnheard(Driver& game, const char* button, const char* request) {
    Harm(request, Middleman::Harm::Unheard);
    WatchVideo(game, button);
    // Waits first until a request is under way and then until none is. Waiting for an empty list
    // alone would succeed before the request had even begun. The harm ends at once afterwards,
    // before the game asks again.
    for (bool isAsked : {true, false})
      game.Until([&] { return OfPlayer<ChestSlots>().asked.empty() != isAsked; });
    far.middleman.harm = Middleman::Harm::None;
  }

  // At home, or below the popup that is open.
  static void TapSlot(Driver& game, int place) {
    // The popup has a row of chests of its own and lies above the one at home. While it is open,
    // the tap has to go to its row.
    auto popup = game.Find("ChestPopup(Clone)");
    SceneObject* row = popup ? popup->FindBelow("ChestInSlot") : game.Find("ChestInSlot");
    game.Tap(*row->Child(size_t(place)));
    game.Play(1);
  }

  static ChestState StateOf(Driver& game, int place) {
    return game.In([&] {
      auto& slots = OfPlayer<ChestSlots>();
      auto chest = slots.GetChestInSlot(place);
      return chest ? slots.StateOf(*chest) : ChestState::TO_BE_REMOVED;
    });
  }
  // Rounded up: nothing here takes long.
  static int64_t MinutesLeft(Driver& game, int place) {
    // With 89 minutes and 50 seconds left, the division gives 89 and the result is 90. Exactly 90
    // minutes would give 91, so a moment has to pass before this is asked.
    return game.In([&] {
      auto& slots = OfPlayer<ChestSlots>();
      return slots.RemainingHatchTime(*slots.GetChestInSlot(place)) / kMinute + 1;
    });
  }
  // Only entries that cost gems count, which leaves out those under the same reason that bring
  // some.
  int64_t PaidForHaste() {
    return far.server.database.Ask("SELECT count(*) FROM ledger WHERE reason = 'chest' AND gems < 0")[0][0]
        .Int();
  }
  void ExpectSameMoney(Driver& game) { EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player)); }
};

TEST_F(ChestsTest, OneIsUnlockedHatchesAndOpens) {
  Driver game(far.phone);
  Begin(game, 1);
  TapSlot(game, 0);
  game.Tap("HatchButton");
  game.Play(2);
  EXPECT_EQ(StateOf(game, 0), ChestState::HATCHING);
  EXPECT_FALSE(game.Shows("HatchButton"));
  // Long enough for the first chest to finish hatching, upon which its popup has to close by
  // itself.
  game.Play(30);
  EXPECT_FALSE(game.Shows("ChestPopup(Clone)")) << "there is nothing more to choose";
  TapSlot(game, 0);
  TakeWhatIsInIt(game);
  EXPECT_EQ(StateOf(game, 0), ChestState::TO_BE_REMOVED);
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, WhoeverTapsOnAfterUnlockingPaysForNoHaste) {
  Driver game(far.phone);
  Begin(game, 1);
  TapSlot(game, 0);
  // The place is remembered before the first tap, since the button is gone afterwards while the
  // finger still comes down there.
  Vec2 unlock = *game.In([&] { return Of<Painter>().PlaceToTap(*game.Find("HatchButton")); });
  // First a double tap, of which one unlocks, then a single one two seconds later. The chest must
  // still be hatching after both, which shows that no tap bought haste.
  for (int taps : {2, 1}) {
    TapQuickly(game, unlock, taps);
    game.Play(2);
  }
  EXPECT_EQ(StateOf(game, 0), ChestState::HATCHING);
  game.Tap("OpenNow");
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, ItsPopupGoesWithItAlsoAfterALookAtAllTheOthers) {
  Driver game(far.phone);
  Begin(game, 2);
  auto winner = *far.server.players.Find(player);
  Chests(far.server, winner).Win({}, 0);  // at a cheap table: no rare card is promised
  Fetch(game);
  TapSlot(game, 0);
  // Goes round the places 1, 2, 0 and so on, faster than one could read. The last look is 19 % 3 =
  // 1, so it is the second chest that is opened, and the popup has to keep up with that.
  for (int look = 1; look < 20; ++look) {
    game.Tap(*game.Find("ChestPopup(Clone)")->FindBelow("ChestInSlot")->Child(size_t(look % 3)));
    game.Play(0.17);
  }
  game.Tap("OpenNow");
  TakeWhatIsInIt(game);
  EXPECT_FALSE(game.Shows("ChestPopup(Clone)"));
}

TEST_F(ChestsTest, WhoeverLooksAtTheNextOneMeanwhileCanOpenItToo) {
  Driver game(far.phone);
  Begin(game, 3);
  auto account = *far.server.players.Find(player);
  far.server.players.Book(account, {.gems = 100}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  TapSlot(game, 1);
  // Holds the answer back for half a second, in which the player moves on to the third chest. The
  // popup then belongs to that one and must not close with the chest that was paid for.
  far.middleman.delay = 0.5;
  game.Tap("OpenNow");
  game.Tap(*game.Find("ChestPopup(Clone)")->FindBelow("ChestInSlot")->Child(2));
  TakeWhatIsInIt(game);
  EXPECT_TRUE(game.Shows("CostOfOpening"));
  game.Tap("OpenNow");
  TakeWhatIsInIt(game);
  EXPECT_FALSE(game.Shows("ChestPopup(Clone)"));
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, ANewOneDropsInWhenTheAdAfterItsMatchIsOver) {
  Driver game(far.phone);
  Begin(game, 0);
  game.In([] { Of<Device>().Protected().Set(kShowChestAppearVfx, true); });
  ShowPage(game);
  auto winner = *far.server.players.Find(player);
  Chests(far.server, winner).Win({}, 0);
  Fetch(game);
  game.Play(6);
  // The phone has fetched the new chest by now, but the ad covers the screen. The chest has to
  // wait, or nobody would see it drop in.
  EXPECT_FALSE(game.Shows("chestIcon"));
  game.Tap("btnClose");
  EXPECT_TRUE(game.Until([&] { return game.Shows("chestIcon"); }));
}

TEST_F(ChestsTest, OneShowsAtHomeAlthoughTheFirstAnswerGotLost) {
  // The temporary Driver lives just to the end of this statement. It leaves behind a player with
  // one chest and a phone whose game has ended.
  Begin(*std::make_unique<Driver>(far.phone), 1);
  Harm(NetworkConstant::FetchSlotData, Middleman::Harm::Fails);
  Driver game(far.phone);
  Restart(game);
  far.middleman.harm = Middleman::Harm::None;
  // Nobody taps anything: after a failed first request the game has to fetch its slots again by
  // itself.
  EXPECT_TRUE(game.Until([] { return OfPlayer<ChestSlots>().GetChestInSlot(0) != nullptr; }));
}

TEST_F(ChestsTest, HasteIsPaidOnceAndItsRevealComesAlsoToWhoeverWasCutOff) {
  {
    Driver game(far.phone);
    BuyHaste(game, Middleman::Harm::Late);
    // A second tap while the first is still unanswered. The server has booked the haste by then
    // and must not do so again.
    game.Tap("OpenNow");
    game.Play(1);
    EXPECT_EQ(PaidForHaste(), 1);
  }
  far.middleman.harm = Middleman::Harm::None;
  Driver again(far.phone);
  Restart(again);
  TakeWhatIsInIt(again);
  ExpectSameMoney(again);
  EXPECT_EQ(PaidForHaste(), 1);
  EXPECT_EQ(StateOf(again, 1), ChestState::TO_BE_REMOVED);
  EXPECT_EQ(StateOf(again, 0), ChestState::LOCKED) << "the other one isn't touched";
}

TEST_F(ChestsTest, OneWhoseAnswerNeverCameOpensWithTheNextTap) {
  Driver game(far.phone);
  Begin(game, 1);
  TapSlot(game, 0);
  game.Tap("HatchButton");
  // Half a minute for hatching and a little to spare, so that the tap below opens the chest
  // without haste.
  game.Play(32);
  Harm(NetworkConstant::OpenChest, Middleman::Harm::Late);
  TapSlot(game, 0);
  game.Play(15);
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  // Taken after the server opened the chest and before the next tap. That tap has to fetch the
  // reveal without anything being booked again.
  Money paid = MoneyAt(far.server, player);
  far.middleman.harm = Middleman::Harm::None;
  TapSlot(game, 0);
  TakeWhatIsInIt(game);
  EXPECT_EQ(MoneyAt(far.server, player), paid);
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, HasteWhoseAnswerGetsLostIsFoundOutByItself) {
  Driver game(far.phone);
  BuyHaste(game, Middleman::Harm::Late);
  game.Play(8);
  // With the popup closed and no further tap, the reveal can only come from the game asking again
  // on its own.
  game.Tap("closeBtn");
  far.middleman.harm = Middleman::Harm::None;
  ASSERT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
  EXPECT_EQ(PaidForHaste(), 1);
}

TEST_F(ChestsTest, HasteIsFoundOutByItselfAlsoWhenTheServerWasOutOfOrderForAWhile) {
  Driver game(far.phone);
  BuyHaste(game, Middleman::Harm::Fails);
  // From here on every request fails, not just the one for the chest, so the phone can't learn the
  // outcome from its slots either.
  far.middleman.only.clear();
  game.Play(3);
  far.middleman.harm = Middleman::Harm::None;
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
  EXPECT_EQ(PaidForHaste(), 1);
}

TEST_F(ChestsTest, ARevealWaitsForTheEndOfTheMatchThatWasBegunMeanwhile) {
  Driver game(far.phone);
  BuyHaste(game, Middleman::Harm::Late);
  game.Play(0.1);
  far.middleman.harm = Middleman::Harm::None;  // the game asks once more after a while
  game.In([] { MatchOrder::From("pass,2")->Begin(); });
  game.Play(10);
  EXPECT_EQ(PaidForHaste(), 1);
  // The payment went through during the match, but the reveal has to stay away from the board
  // until the player is home.
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  game.In([] { LudoController::Instance()->GoToMainMenu(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, ARevealIsNotSpentBehindTheCloudsOnTheWayToTheCity) {
  Driver game(far.phone);
  BuyHaste(game, Middleman::Harm::Late);
  game.Play(4);
  far.middleman.harm = Middleman::Harm::None;  // the game asks once more in a second
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Map, SceneTransitionType::Cloud); });
  game.Play(3);
  // The answer came while the clouds were closing or the city was shown. The reveal must not be
  // used up there, and is still due back at the menu.
  EXPECT_EQ(PaidForHaste(), 1);
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None); });
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, WhatWasNeverAskedForIsNotPaidAfterARestart) {
  {
    Driver game(far.phone);
    BuyHaste(game, Middleman::Harm::Unheard);
    game.Play(1);
  }
  far.middleman.harm = Middleman::Harm::None;
  Driver again(far.phone);
  Restart(again);
  // Unlike a watched video, haste that the server never heard of is dropped when the game ends:
  // nothing is paid and the chest stays locked.
  EXPECT_EQ(PaidForHaste(), 0);
  EXPECT_EQ(StateOf(again, 1), ChestState::LOCKED);
  ExpectSameMoney(again);
}

TEST_F(ChestsTest, AWatchedVideoCountsOnceWhetherTheServerOrItsAnswerWasOutOfReach) {
  int videos = 0;
  for (auto harm : {Middleman::Harm::Unheard, Middleman::Harm::Late}) {
    SCOPED_TRACE(int(harm));
    {
      Driver game(far.phone);
      // The first round creates the player and unlocks the chest. The second goes on with the same
      // chest, so the videos add up.
      if (player.empty()) {
        Begin(game, 2);
        TapSlot(game, 1);
        game.Tap("HatchButton");
        game.Play(1);
      } else {
        Restart(game);
        TapSlot(game, 1);
      }
      Harm(NetworkConstant::ReduceTimeByWatchingAd, harm);
      WatchVideo(game, "WatchAD");
      game.Play(8);
      game.Tap("closeBtn");
      game.Play(10);
    }
    far.middleman.harm = Middleman::Harm::None;
    Driver again(far.phone);
    Restart(again);
    Fetch(again);
    EXPECT_EQ(again.In([] { return OfPlayer<ChestSlots>().GetChestInSlot(1)->WAC; }), ++videos);
    // The second chest takes 120 minutes and each video saves 30: 90 are left after the first
    // round and 60 after the second. A video counted twice would show here at once.
    EXPECT_EQ(MinutesLeft(again, 1), 120 - 30 * videos);
  }
}

TEST_F(ChestsTest, AVideoThatTheServerDidntHearOfCountsBesidesTheNextOne) {
  Driver game(far.phone);
  Begin(game, 2);
  TapSlot(game, 1);
  game.Tap("HatchButton");
  game.Play(1);
  WatchUnheard(game, "WatchAD", NetworkConstant::ReduceTimeByWatchingAd);
  // The first video is still owed to the server at this moment. The second must not take its
  // place: both count, which leaves 120 - 60 = 60 minutes.
  WatchVideo(game, "WatchAD");  // before the game has asked for the first one again
  EXPECT_TRUE(game.Until([] { return OfPlayer<ChestSlots>().GetChestInSlot(1)->WAC == 2; }));
  EXPECT_EQ(MinutesLeft(game, 1), 60);
}

TEST_F(ChestsTest, ASecondOneHatchesForAVideoAndAThirdOneWaits) {
  Driver game(far.phone);
  Begin(game, 3);
  TapSlot(game, 1);
  game.Tap("HatchButton");
  game.Play(1);
  TapSlot(game, 2);
  WatchUnheard(game, "ParallelUnlockBtn", NetworkConstant::UnlockChest);
  game.Tap("ParallelUnlockBtn");  // it needn't be watched again
  game.Play(1);
  for (int place : {1, 2}) EXPECT_EQ(StateOf(game, place), ChestState::HATCHING);
  TapSlot(game, 0);
  // With two chests hatching, the third can't be unlocked, not even for a video. Opening it for
  // gems is the one way left.
  EXPECT_TRUE(game.Shows("m_NoUnlockOption"));
  EXPECT_FALSE(game.Shows("HatchButton") || game.Shows("ParallelUnlockBtn"));
  game.Tap("OpenNow");
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
  // Two hours cover the whole hatching time, so both chests are ready. Opening one of them must
  // leave the other as it is.
  Later(game, 2 * kHour);
  TapSlot(game, 2);
  TakeWhatIsInIt(game);
  EXPECT_EQ(StateOf(game, 1), ChestState::READY);
}

TEST_F(ChestsTest, TheFourthPlaceIsRentedOnceAlthoughItsPopupIsClosedBeforeTheAnswerComes) {
  Driver game(far.phone);
  Begin(game, 3);
  Money before = MoneyAt(far.server, player);
  TapSlot(game, 3);
  Harm(NetworkConstant::PurchaseSlot, Middleman::Harm::Late);
  // Two taps on the same offer and then the popup is closed, all before an answer. The rent may be
  // taken once, and the place has to open without the popup.
  game.Tap("purchaseBtn");
  game.Tap("purchaseBtn");
  game.Tap("closeBtn");
  game.Play(1);
  far.middleman.harm = Middleman::Harm::None;  // the game asks once more
  game.Play(9);
  // Turns the old sums into the expected ones. All other kinds of money have to be unchanged.
  before.gems -= 25;
  EXPECT_EQ(MoneyAt(far.server, player), before);
  ExpectSameMoney(game);
  EXPECT_EQ(game.In([] { return OfPlayer<ChestSlots>().CurActiveSlots(); }), 4);

  // 25 gems are left, which the next offer doesn't leave.
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::CHEST_SLOT); });
  game.Play(1);
  game.Tap(*game.Find("slotElements")->Child(2)->FindBelow("purchaseBtn"));
  EXPECT_TRUE(game.Until([&] { return game.Shows("InsufficientCurrencyPopup(Clone)"); }));
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, TheFourthPlaceIsRentedOnceAlthoughNoAnswerCame) {
  Driver game(far.phone);
  Begin(game, 3);
  int64_t gems = MoneyAt(far.server, player).gems;
  TapSlot(game, 3);
  Harm(NetworkConstant::PurchaseSlot, Middleman::Harm::Late);
  game.Tap("purchaseBtn");
  game.Play(8);
  far.middleman.only = "";  // not even the news of it come
  game.Play(4);
  // Now the answer to the purchase can come through, but the one about the slots can't. The popup
  // therefore has to learn from the purchase itself that the place is already rented.
  Harm(NetworkConstant::FetchSlotData, Middleman::Harm::Late);
  game.Tap("purchaseBtn");
  game.Play(2);
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([&] { return !game.Shows("purchaseBtn"); }));
  game.Play(12);
  EXPECT_EQ(MoneyAt(far.server, player).gems, gems - 25);
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, OneOfTheStoreIsPaidOnceAndAnotherOneOnlyByWhoeverCan) {
  Driver game(far.phone);
  Begin(game, 0);
  game.In([] { ChestRequests::Instance()->GetStoreChestsConfig(); });
  game.Play(1);
  game.In([] {
    auto& cheapest = OfPlayer<StoreChests>().storeChestsConfig.data.at(0);
    ASSERT_EQ(cheapest.P.A, 40);
    // Two purchases in one go, with no time between them. The player couldn't pay 40 gems twice,
    // so the second must neither go through nor upset the sums.
    for (int taps = 0; taps < 2; ++taps) ChestRequests::Instance()->PurchaseChestFromStore(cheapest);
  });
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
  // At least 10 remain, more if there were gems in the chest. The offer that follows costs 25 and
  // has to be refused.
  EXPECT_GE(MoneyAt(far.server, player).gems, 10);
  game.In([] { ChestRequests::Instance()->OpenOneMore({.CID = "the first", .oneMore = 25, .sold = "Pro"}); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("InsufficientCurrencyPopup(Clone)"); }));
  ExpectSameMoney(game);
}

// Whoever comes back in the morning taps all that is ready.
TEST_F(ChestsTest, OfTwoThatAreOpenedAtOnceEitherBringsOneMore) {
  Driver game(far.phone);
  Begin(game, 2);
  game.In([] {
    // Loops over a copy, since opening a chest may change the list that is being walked through.
    for (auto& chest : std::vector(OfPlayer<ChestSlots>().told.SS.S))
      ChestRequests::Instance()->OpenChest(chest._id);
  });
  ShowAllCards(game);
  game.Tap("moreBtn");
  game.Play(4);
  // One more was asked for in the first reveal while the second chest was already waiting. Each
  // has to be shown in its turn, and the extra one paid for once.
  ShowAllCards(game);
  game.Tap("claimBtn");
  game.Play(4);
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
  EXPECT_EQ(far.server.database
                .Ask("SELECT count(*) FROM ledger WHERE reason = 'one more chest' AND gems < 0")[0][0]
                .Int(),
            1);
}

TEST_F(ChestsTest, OneMoreThatComesLateWaitsForTheOneThatIsBeingOpened) {
  Driver game(far.phone);
  Begin(game, 2);
  game.In([] {
    for (auto& chest : std::vector(OfPlayer<ChestSlots>().told.SS.S))
      ChestRequests::Instance()->OpenChest(chest._id);
  });
  ShowAllCards(game);
  Harm(NetworkConstant::OpenOneMoreChestFromLobby, Middleman::Harm::Late);
  game.Tap("moreBtn");
  far.middleman.harm = Middleman::Harm::None;  // the game asks once more after a while
  // The player doesn't wait for the extra chest but goes on to the second. The late answer then
  // arrives in the middle of that reveal and has to queue behind it.
  game.Tap("claimBtn");
  game.Play(6);
  ShowAllCards(game);
  game.Tap("claimBtn");
  game.Play(4);
  TakeWhatIsInIt(game);
  ExpectSameMoney(game);
}

TEST_F(ChestsTest, OneOfTheStoreWhoseAnswerGetsLostIsRevealedLater) {
  {
    Driver game(far.phone);
    Begin(game, 0);
    game.In([] { ChestRequests::Instance()->GetStoreChestsConfig(); });
    game.Play(1);
    Harm(NetworkConstant::PurchaseChest, Middleman::Harm::Late);
    game.In([] {
      ChestRequests::Instance()->PurchaseChestFromStore(OfPlayer<StoreChests>().storeChestsConfig.data.at(0));
    });
    game.Play(1);
  }
  // Read after the game has ended: the server has already taken the price and booked the contents,
  // so the reveal at the next start must not change the sum.
  Money paid = MoneyAt(far.server, player);
  Driver again(far.phone);
  Restart(again);
  TakeWhatIsInIt(again);
  EXPECT_EQ(MoneyAt(far.server, player), paid);
  ExpectSameMoney(again);
}

TEST_F(ChestsTest, NobodyLacksRoomForOneThatWasntWon) {
  Driver game(far.phone), other({.servers = far.phone.servers, .loop = &far.loop});
  // Three chests fill all the places that aren't rented, so a fourth would find no room.
  Begin(game, 3);
  NewPlayer(other);
  other.Play(2);
  for (Driver* phone : {&game, &other}) phone->In([] { MatchOrder::From("online,2")->Begin(); });
  for (Driver* phone : {&game, &other})
    ASSERT_TRUE(phone->Until([] { return LudoController::Instance()->gameStarted; }));
  other.In([] { LudoController::Instance()->BackClicked(); });
  ASSERT_TRUE(game.Until([&] { return game.Shows("OnlineResultScreen"); }));
  game.Play(2);
  EXPECT_FALSE(game.Shows("noRoom")) << "the bet comes back, and nothing else";
}

TEST(WonChests, AreGreetedAtHomeAndTheResultSaysWhenThereIsNoRoomForOne) {
  Driver game({.developer = true});
  std::string player = NewDeveloper(game);
  // The numbers say which chest the coming match brings. Before the first match two are given, so
  // it wins the third, which fits. The second match wins the fourth, for which there is no place.
  for (int chests : {3, 4}) {
    auto winner = *game.Server().players.Find(player);
    if (chests == 3)
      for (int i = 0; i < 2; ++i) Chests(game.Server(), winner).Win({}, 0);
    WinAMatch(game, "btnOnline2P");
    EXPECT_TRUE(game.Shows("chest"));
    EXPECT_EQ(game.Shows("noRoom"), chests > 3);
    ComeHome(game);
    // In both rounds the third place has to show a chest: the one just won, and later the same
    // one, which a win without room must not push out.
    EXPECT_TRUE(
        game.Until([&] { return game.Find("ChestInSlot")->Child(2)->FindBelow("chestIcon")->IsActive(); }));
  }
}

}  // namespace
