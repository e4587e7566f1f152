/*
 * Checks that a chest's contents come out card by card, and that they belong to the player however
 * the reveal ends. The tests of Chest book a win themselves and show a ChestReveal directly. Those
 * of BoughtChest mostly go the whole way, from a request through a middleman that can spoil it to
 * the reveal. There phone and server are compared at the end, in money and in cards, and the
 * ledger tells how often something was paid. A new Driver on the same phone stands for starting
 * the game again.
 */
#include "chests/ChestReveal.h"

#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "chests/OpenedChest.h"
#include "chests/StoreChests.h"
#include "items/EquipmentDataRoot.h"
#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "net/PlayerProfile.h"
#include "server/Chests.h"
#include "server/Items.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/QuickTaps.h"
#include "tests/driver/TakeReward.h"
#include "tests/driver/WatchVideo.h"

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
      // The win is held back under a name, and the reveal gets the same name to release it. Until
      // then Coins() stays at its old value. Two reveals that wait at the same time need different
      // names.
      Of<Purse>().BookAndHold(name, won);
      ChestReveal{.won = won, .held = name, .then = {ScreenFlow::Instance().get(), [this] { ++over; }}}
          .Show();
    });
  }
  void TapThrough() {
    ShowAllCards(game);
    game.Tap("claimBtn");
  }
  int64_t Coins() {
    return game.In([] { return ThePlayer().coins; });
  }
  Driver game;
  std::string id;
  int64_t before = 0;
  // Counts the reveals that have ended since the test began. It isn't reset between them.
  int over = 0;
};

TEST_F(Chest, ItsCardsComeOutOneByOneAndAllOfItFliesToTheCounters) {
  Grant({.coins = 1500, .gems = 10, .bricks = 20});
  EXPECT_EQ(Coins(), before);
  game.Until([&] { return game.Shows("info"); });
  // Going back has no effect while cards are still to come. Once all are seen it is a way out, as
  // a later test shows.
  game.Back();
  EXPECT_TRUE(game.Shows("ChestReveal(Clone)"));
  TapThrough();
  // Claiming isn't the end yet: the reveal reports that it is over only after time has passed for
  // the flight to the counters.
  EXPECT_EQ(over, 0);
  EXPECT_TRUE(game.Until([&] { return over == 1 && !game.Shows("ChestReveal(Clone)"); }));
  EXPECT_EQ(Coins(), before + 1500);
}

TEST_F(Chest, AnEmptyOneIsOverAtOnceAndASecondOneWaitsForTheFirst) {
  Grant({});
  // With nothing to show, the reveal ends within Grant itself, before any time passes. That is why
  // the two real ones below are counted as 2 and 3.
  EXPECT_EQ(over, 1);
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  Grant({.coins = 5}, "first");
  Grant({.coins = 7}, "second");
  TapThrough();
  EXPECT_TRUE(game.Until([&] { return over == 2; }));
  // The 7 coins of the second are still held back. They are added when its own reveal ends, which
  // makes 5 + 7 = 12.
  EXPECT_EQ(Coins(), before + 5);
  TapThrough();
  EXPECT_TRUE(game.Until([&] { return over == 3; }));
  EXPECT_EQ(Coins(), before + 12);
}

TEST_F(Chest, WhoeverLeavesItHasItAllTheSame) {
  Grant({.coins = 100});
  game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  // No time passes between the removal and this check, so a reveal that is torn away has to
  // release what it holds at once.
  EXPECT_EQ(Coins(), before + 100);
  Grant({.coins = 10});
  ShowAllCards(game);
  game.Back();  // which is a way out once all is seen
  EXPECT_TRUE(game.Until([&] { return !game.Shows("ChestReveal(Clone)"); }));
  EXPECT_EQ(Coins(), before + 110);
}

// As a newer server's might be.
TEST_F(Chest, KindsThatTheGameDoesntKnowHarmNothing) {
  // Two entries have numbers unknown to the game, one with a CU and one without, and the third has
  // neither IT nor IID. The reveal has to get past all three and still offer its claim button.
  auto opened = FromJson<OpenChestResponse>(
      R"({"CID":"a","CA":[{"IT":99,"INT":99,"IID":1,"CU":{"CUT":99,"A":1}},{"IT":4,"INT":99,"IID":1},)"
      R"({"RC":2,"CU":{"CUT":0,"A":100}}],"CUR":{"C":101}})");
  game.In([&] { RevealChest(opened); });
  TapThrough();
  EXPECT_TRUE(game.Until([&] { return !game.Shows("ChestReveal(Clone)"); }));
}

// The second one's cards were complete before.
TEST_F(Chest, TheBarOfACardFillsUpWithThoseThatCount) {
  auto opened = FromJson<OpenChestResponse>(
      R"({"CID":"a","CA":[{"IT":4,"IID":1,"CR":3,"CC":5,"L":0,"ST":1},)"
      R"({"IT":4,"INT":1,"IID":4,"CR":3,"CC":0,"L":0,"ST":2,"CU":{"A":90,"EC":3}}]})");
  game.In([&] { RevealChest(opened); });
  auto count = [&](size_t card) {
    return game.Find("cards")->Child(card)->FindBelow("textCardCount")->Get<Text>()->Shown();
  };
  // The 3 new cards of the first item are already counted in its 5, so its bar starts at 5 - 3 = 2
  // and fills up to 5. The second bar is full from the start and must not move.
  for (auto [card, before, after] : {std::tuple(0, "2/5", "5/5"), {1, "6/6", "6/6"}}) {
    game.Tap("touch");
    EXPECT_TRUE(game.Until([&] { return count(size_t(card)) == before; }));
    game.Play(1);
    EXPECT_EQ(count(size_t(card)), after);
  }
}

// The store's dearest chest, with cards of items, a hidden one and the offer of another, against a server
// whose answers can be lost.
struct BoughtChest : testing::Test {
  FarServer far;
  std::string player;

  void Begin(Driver& game) {
    player = NewPlayer(game);
    auto rich = *far.server.players.Find(player);
    // Booked on the server only. The phone learns of the gems by fetching the profile, and has to
    // know of them before it buys.
    far.server.players.Book(rich, {.gems = 400}, "test");
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(2);
  }
  // Buy takes the last chest of the phone's list and this the last of the server's, so both lists
  // must have the same order. Prices are read here and not written into the tests.
  const Economy::Chests::Sold& Sold() const { return far.server.configuration.Prices().chests.sold.back(); }
  static void Buy(Driver& game) {
    // The list has to be there before its last element is taken, hence the second of waiting for
    // the answer.
    game.In([] { ChestRequests::Instance()->GetStoreChestsConfig(); });
    game.Play(1);
    game.In([] {
      ChestRequests::Instance()->PurchaseChestFromStore(
          OfPlayer<StoreChests>().storeChestsConfig.data.back());
    });
  }
  // Spoils one kind of request and lets the others pass, until harm is set back to None. With Late
  // the server does what it was asked but the phone misses the answer; with Unheard the server
  // never learns of the request.
  void Harm(const char* request, Middleman::Harm harm) {
    far.middleman.harm = harm;
    far.middleman.only = request;
  }
  // Counts entries, not sums. A purchase that also brings coins can leave two entries for the same
  // reason.
  int Booked(const char* reason) {
    return int(far.server.database.Ask("SELECT count(*) FROM ledger WHERE reason = ?", {reason})[0][0].Int());
  }
  // Of what the player owns, phone and server say the same.
  void ExpectAllIsThere(Driver& game) {
    EXPECT_TRUE(game.Until([&] { return MoneyShown(game) == MoneyAt(far.server, player); }));
    ExpectSameCards(game);
  }
  void ExpectSameCards(Driver& game) {
    auto account = *far.server.players.Find(player);
    EquipmentData changed = Items(far.server, account).Changed();
    int cards = 0;
    for (auto kind : {EquipmentItemType::DICE, EquipmentItemType::FRAME, EquipmentItemType::TOKEN})
      for (auto& item : changed.GetEquipmentData(kind)) {
        SCOPED_TRACE(item.title);
        auto shown = game.In([&] { return *OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, item.id); });
        EXPECT_EQ(shown.count, item.count);
        EXPECT_EQ(shown.state, item.state);
        ++cards;
      }
    // Without this the comparison would also succeed if the server named no item at all.
    EXPECT_GT(cards, 0);
  }
};

TEST_F(BoughtChest, ItsHiddenCardTurnsForAVideoAndOneMoreCostsLessOnce) {
  Driver game(far.phone);
  Begin(game);
  int64_t gems = MoneyAt(far.server, player).gems;
  Buy(game);
  ShowAllCards(game);
  EXPECT_EQ(game.Text("title"), "Supreme chest");

  // The first answer is lost: the second tap needs no other video.
  Harm(NetworkConstant::GachaMysteryCard, Middleman::Harm::Late);
  WatchVideo(game, "watchBtn");
  game.Play(30);
  far.middleman.harm = Middleman::Harm::None;
  // A plain tap, not WatchVideo: the video already watched has to be enough. Since the server had
  // turned the card at the first request, the ledger must still show one entry.
  game.Tap("watchBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("watchBtn"); }));
  game.Play(3);
  if (game.Shows("okBtn")) game.Tap("okBtn");
  EXPECT_EQ(Booked("mystery card"), 1);
  ExpectSameCards(game);

  Harm(NetworkConstant::PurchaseChest, Middleman::Harm::Late);
  game.Tap("moreBtn");
  game.Play(1);
  far.middleman.harm = Middleman::Harm::None;  // the game asks once more
  // The claim button of the first chest has to vanish before the cards of the next are tapped, or
  // those taps would go to the old reveal.
  EXPECT_TRUE(game.Until([&] { return !game.Shows("claimBtn"); }));
  ShowAllCards(game);
  EXPECT_FALSE(game.Shows("moreBtn"));
  TakeWhatIsInIt(game);
  EXPECT_EQ(MoneyAt(far.server, player).gems, gems - Sold().price - Sold().priceOfMore);
  ExpectAllIsThere(game);
}

TEST_F(BoughtChest, WhoeverEndsTheGameBeforeItsCardsAreOutHasThemAll) {
  {
    Driver game(far.phone);
    Begin(game);
    Buy(game);
    // Three taps leave cards unseen when the Driver goes out of scope, which ends the game in the
    // middle of the reveal.
    for (int taps = 0; taps < 3; ++taps) {
      game.Tap("touch");
      game.Play(0.5);
    }
  }
  {
    Driver game(far.phone);
    game.Until([&] { return game.Shows("MainMenuScreen"); });
    ExpectAllIsThere(game);
    Buy(game);
    ShowAllCards(game);
    // The server never hears of this video, so the phone itself has to remember it beyond the end
    // of the game. The next start redeems it.
    Harm(NetworkConstant::GachaMysteryCard, Middleman::Harm::Unheard);
    WatchVideo(game, "watchBtn");
    game.Play(8);
  }
  far.middleman.harm = Middleman::Harm::None;
  Driver game(far.phone);
  TakeWhatIsInIt(game);  // the hidden card, whose video was watched
  ExpectAllIsThere(game);
}

TEST_F(BoughtChest, WhoeverStillTapsForTheNextCardBuysNoOtherOne) {
  Driver game(far.phone);
  Begin(game);
  int64_t gems = MoneyAt(far.server, player).gems;
  Buy(game);
  constexpr Vec2 kWhereOneMoreIsOffered{270, 150};
  // Taps one by one where the offer will appear until the last card is out. The limit of 99 keeps
  // the loop from running forever if that never happens.
  for (int cards = 0; cards < 99 && !game.Shows("claimBtn"); ++cards)
    TapQuickly(game, kWhereOneMoreIsOffered, 1);
  // Three more hurried taps, one of them 160 to the side. None may buy, as they still belong to
  // the rhythm of turning cards.
  for (float thumbWanders : {0, 160, 0}) TapQuickly(game, kWhereOneMoreIsOffered + Vec2{thumbWanders, 0}, 1);
  // The two quiet seconds make the difference: after them the same tap in the same place is meant
  // for the offer, and buys.
  game.Play(2);
  EXPECT_EQ(MoneyAt(far.server, player).gems, gems - Sold().price);
  TapQuickly(game, kWhereOneMoreIsOffered, 1);
  game.Play(2);
  EXPECT_EQ(MoneyAt(far.server, player).gems, gems - Sold().price - Sold().priceOfMore)
      << "it was offered there";
}

TEST_F(BoughtChest, OneMoreIsSoldAlsoToWhoeverFindsItAtTheNextStart) {
  int64_t gems = 0;
  {
    Driver game(far.phone);
    Begin(game);
    gems = MoneyAt(far.server, player).gems;
    Harm(NetworkConstant::PurchaseChest, Middleman::Harm::Late);
    Buy(game);
    game.Play(1);
  }
  far.middleman.harm = Middleman::Harm::None;
  Driver game(far.phone);
  // Nothing is bought in this run. The reveal comes from the purchase that the server booked
  // before the game was ended, and its offer has to come with it.
  ShowAllCards(game);
  game.Tap("moreBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("claimBtn"); }));
  TakeWhatIsInIt(game);
  EXPECT_EQ(MoneyAt(far.server, player).gems, gems - Sold().price - Sold().priceOfMore);
  ExpectAllIsThere(game);
}

TEST_F(BoughtChest, OneThatWasWonCanBeHadOnceMoreByWhoeverHasTheGems) {
  Driver game(far.phone);
  Begin(game);
  auto winner = *far.server.players.Find(player);
  LobbiesModelData lobby;
  lobby.betCoins = 500;
  for (int won = 0; won < 2; ++won) Chests(far.server, winner).Win(lobby, 0);
  int64_t gems = MoneyAt(far.server, player).gems;
  // The chests were won on the server directly, so the phone fetches its slots before a chest is
  // looked up by its place.
  auto open = [&](int place) {
    game.In([] { ChestRequests::Instance()->FetchSlotData(); });
    game.Play(1);
    game.In([&] { ChestRequests::Instance()->OpenChest(OfPlayer<ChestSlots>().GetChestInSlot(place)->_id); });
    ShowAllCards(game);
  };
  open(0);
  game.Tap("moreBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("claimBtn"); }));
  ShowAllCards(game);
  EXPECT_FALSE(game.Shows("moreBtn"));
  TakeWhatIsInIt(game);
  ExpectAllIsThere(game);
  EXPECT_NEAR(double(MoneyAt(far.server, player).gems), double(gems - 1 - 15), 2) << "some are in them";

  // What is won isn't lost by asking for more than one can pay.
  auto poor = *far.server.players.Find(player);
  // Book adds to what is there, so the difference leaves exactly 12 gems: with 380 it would book
  // -368.
  far.server.players.Book(poor, {.gems = 12 - poor.profile.gems}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(1);
  open(1);
  game.Tap("moreBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("InsufficientCurrencyPopup(Clone)"); }));
  // The refusal ends the reveal too, and what was in the chest has to be there all the same.
  EXPECT_TRUE(game.Until([&] { return !game.Shows("ChestReveal(Clone)"); }));
  ExpectAllIsThere(game);
}

TEST_F(BoughtChest, DiceThatHaveTheirCardsGrowRightWhereTheyWereWon) {
  Driver game(far.phone);
  Begin(game);
  auto winner = *far.server.players.Find(player);
  far.server.players.Book(winner, {.coins = 2000}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  Items items(far.server, winner);
  items.GiveCards(EquipmentItemType::DICE, 1, 5, 100);
  OpenChestResponse opened{.CID = "a", .CA = {items.GiveCards(EquipmentItemType::DICE, 1, 5, 100)}};
  game.Play(1);
  game.In([&] { RevealChest(opened); });
  constexpr Vec2 kWhereItIsOffered{540, 945};
  // Hurries through the cards at the very spot where the upgrade will be offered, so that the tap
  // after the loop comes as one too many.
  while (!game.Shows("claimBtn")) {
    TapQuickly(game, kWhereItIsOffered, 1);
    game.Play(0.3);
  }
  TapQuickly(game, kWhereItIsOffered, 1);
  game.Play(1);
  EXPECT_EQ(Booked("upgrade of items.ember"), 0) << "that was meant for the next card";
  game.Tap("foot");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("foot"); })) << "the next level takes more cards";
  EXPECT_EQ(Booked("upgrade of items.ember"), 1);
  TakeWhatIsInIt(game);
  ExpectAllIsThere(game);
}

TEST_F(BoughtChest, DoesNotCoverAMatchThatWasBegunBeforeItCame) {
  Driver game(far.phone);
  Begin(game);
  Harm(NetworkConstant::PurchaseChest, Middleman::Harm::Late);
  Buy(game);
  game.Play(0.1);
  far.middleman.harm = Middleman::Harm::None;  // the game asks once more after a while
  game.In([] { MatchOrder::From("pass,2")->Begin(); });
  game.Play(10);
  EXPECT_EQ(Booked("store chest"), 2) << "its price and its coins";
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  game.In([] { LudoController::Instance()->GoToMainMenu(); });
  TakeWhatIsInIt(game);
  ExpectAllIsThere(game);
}

}  // namespace
