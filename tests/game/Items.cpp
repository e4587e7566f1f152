/*
 * Plays the page of items against a server behind a middleman that can hold back answers, and
 * checks that game and server end up with the same items and the same money. Begin makes a player,
 * gives them money at the server and opens the page. Tests then change things by taps in the game
 * or by calls at the server, and compare Seen with AtServer, MoneyShown with MoneyAt, and count
 * payments in the ledger with Paid. Lose and Recover go round a tap whose answer shall stay away,
 * and the time played afterwards lets the game ask again.
 */
#include "server/Items.h"

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "base/Milliseconds.h"
#include "chests/OpenedChest.h"
#include "chests/StoreChests.h"
#include "engine/ui/Painter.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemRequests.h"
#include "items/PanelEquipment.h"
#include "items/UIProChestPurchaseView.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/TakeReward.h"
#include "tests/driver/WatchVideo.h"

namespace {

using enum EquipmentItemType;
using enum EuipmentItemStatus;

// Items as players meet them, against a server whose answers can be lost.
struct ItemsTest : testing::Test {
  FarServer far;
  // Begin sets this, and Account, AtServer, Give and ExpectSameMoney look the player up by it, so
  // they can be used only after Begin.
  std::string player;

  // On the page of items, with some money.
  void Begin(Driver& game) {
    player = NewPlayer(game);
    auto account = Account();
    // The money is booked at the server alone. The game learns of it in OpenItems, which fetches
    // the profile before it opens the page.
    far.server.players.Book(account, {.coins = 20000, .gems = 300}, "test");
    OpenItems(game);
  }
  static void OpenItems(Driver& game, const std::string& tab = "dice") {
    game.Until([&] { return game.Shows("MainMenuScreen"); });
    game.Play(3);
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Tap("inventory");
    game.Tap("tabButtons/" + tab);
    game.Play(1);
  }
  // This returns a copy, so it doesn't follow later bookings. Ask for it again before working with
  // its money.
  PlayerAccount Account() { return *far.server.players.Find(player); }
  EquipmentItemData AtServer(EquipmentItemType kind, int id) {
    auto account = Account();
    return ::Items(far.server, account).Find(kind, id);
  }
  // The cards arrive at the server alone. The game doesn't know them until it calls
  // GetUserInventory or opens its items anew.
  void Give(EquipmentItemType kind, int id, int cards) {
    auto account = Account();
    ::Items(far.server, account).GiveCards(kind, id, cards, 100);
  }
  static EquipmentItemData Seen(Driver& game, EquipmentItemType kind, int id) {
    // The item is copied out of the running game. The id has to be in the catalogue, because
    // GetEquipmentOnId gives nothing for others and the result is dereferenced unchecked.
    return game.In([&] { return *OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, id); });
  }
  // Answers to it don't come any more.
  void Lose(const char* request) {
    // The server still does what it was asked and just the answer fails to arrive, so a repeated
    // request meets work that is already done. This lasts until Recover, for requests that match
    // the given text.
    far.middleman.harm = Middleman::Harm::Late;
    far.middleman.only = request;
  }
  void Recover() { far.middleman.harm = Middleman::Harm::None; }
  int64_t Paid(const char* reason) {
    // Bookings are counted, not summed up, so paying twice for one thing shows as 2.
    return far.server.database.Ask("SELECT count(*) FROM ledger WHERE reason = ?", {reason})[0][0].Int();
  }
  void ExpectSameMoney(Driver& game) { EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player)); }
};

TEST(Items, WhatThePlayerHasIsLaidOverTheCatalogueWhicheverComesFirst) {
  Driver game({.open = "Gallery"});
  game.In([] {
    EquipmentData catalogue, owned;
    // The catalogue says 3 videos. The player's own entry says 2 with a count of 1, which are
    // those still to be watched, and 1 + 2 = 3. Were the 2 taken as the total, maxAmount would
    // come out wrong.
    catalogue.AVATARS.items = {{.amount = 3, .id = 7, .currencyType = UpgradeCurrencyType::VIDEO}};
    owned.avatars = {{.amount = 2, .id = 7, .count = 1}, {.id = 99}};
    // The two answers can arrive in either order, so both are tried on a fresh root, with the same
    // result expected.
    for (bool catalogueFirst : {true, false}) {
      EquipmentDataRoot items;
      if (catalogueFirst) items.TakeCatalogue(catalogue);
      items.TakeOwned(owned);
      if (!catalogueFirst) items.TakeCatalogue(catalogue);
      auto item = items.GetEquipmentOnId(AVATAR, 7);
      EXPECT_EQ(item->count, 1);
      EXPECT_EQ(item->maxAmount, 3) << "all of its videos, not those that are left";
      EXPECT_FALSE(items.GetEquipmentOnId(AVATAR, 99)) << "the catalogue doesn't have it any more";
      items.Take(FromJson<ChangedItem>(R"({"type":99,"item":{"id":7}})"));  // of no kind that there is
    }
  });
}

TEST_F(ItemsTest, WhatIsBoughtIsGreetedAndWorn) {
  Driver game(far.phone);
  Begin(game);
  game.Tap("tabButtons/boards");
  game.Tap("item2/foot");
  game.Tap("okBtn");
  game.Play(1);
  EXPECT_EQ(AtServer(THEME, 2).state, PURCHASED);
  // Index 1 is the second place, so the new board has moved up behind the one at index 0.
  EXPECT_EQ(game.Find("item2")->Index(), 1) << "beside the one that is worn";
  ExpectSameMoney(game);
  // The same button that bought the board now puts it on, and both the server and the game have to
  // know of it.
  game.Tap("item2/foot");
  game.Play(1);
  EXPECT_EQ(Account().profile.equippedItem.themeId, 2);
  EXPECT_EQ(game.In([] { return ThePlayer().equippedItem.themeId; }), 2);
}

TEST_F(ItemsTest, ALostAnswerNeitherCostsTwiceNorLeavesADeadButton) {
  Driver game(far.phone);
  Begin(game);
  game.Tap("tabButtons/boards");
  Lose("purchase_item/3/2");
  game.Tap("item2/foot");
  // The second tap falls while the answer to the first is missing. Together with the requests that
  // the game repeats by itself, this still has to be a single payment.
  game.Tap("item2/foot");
  game.Play(15);
  Recover();
  EXPECT_EQ(Paid("item items.candy"), 1);
  while (game.In([] { return ScreenFlow::Instance()->IsPopActive(); })) game.Back(), game.Play(1);
  game.Play(3);
  EXPECT_EQ(Seen(game, THEME, 2).state, PURCHASED);
  ExpectSameMoney(game);
  // The button has to be of use again after the lost answer, now for wearing the board.
  game.Tap("item2/foot");
  game.Play(1);
  EXPECT_EQ(Account().profile.equippedItem.themeId, 2);
}

TEST_F(ItemsTest, TwoTapsAreOneUpgrade) {
  Driver game(far.phone);
  Begin(game);
  // Ten of the 18 cards are used up by the way to level 1, and the eight left are enough for level
  // 2. So the second tap could pay for another upgrade if it were let through.
  Give(DICE, 1, 5 + 5 + 8);
  game.Tap("tabButtons/dice");
  // The cards were given behind the game's back, so it has to fetch them before an upgrade can be
  // offered.
  game.In([] { ItemRequests::Instance()->GetUserInventory(); });
  game.Play(1);
  game.Tap("item1/body");
  Lose("upgrade/0/1");
  game.Tap("btnOffer");
  game.Tap("btnOffer");
  game.Play(7);  // the first answer is lost, and it is asked for again
  Recover();
  game.Play(10);
  EXPECT_EQ(AtServer(DICE, 1).level, 1);
  EXPECT_EQ(Paid("upgrade of items.ember"), 1);

  game.Tap("btnEquip");
  game.Play(1);
  game.Tap("btnOffer");
  game.Play(1);
  // The upgrade to level 2 is done while the dice are worn, so the copy of their level in the
  // player's profile has to move along with the item itself.
  EXPECT_EQ(game.In([] { return ThePlayer().equippedItem.diceItemConfig.diceLevel; }), "2")
      << "they are worn";
}

TEST_F(ItemsTest, ALateAnswerTakesNoCardsBackThatCameMeanwhile) {
  Driver game(far.phone);
  Begin(game);
  Give(DICE, 1, 5 + 5);
  game.In([] { ItemRequests::Instance()->GetUserInventory(); });
  game.Play(1);
  Lose("upgrade/0/1");
  game.Tap("item1/foot");
  auto account = Account();
  // The upgrade has used up the ten cards at the server, and now three more come out of a chest.
  // The answer that is still owed describes the time before the chest, with no cards left. If it
  // simply replaced what the game knows, the three would be gone from the screen.
  OpenChestResponse chest{.CID = "a", .CA = {::Items(far.server, account).GiveCards(DICE, 1, 3, 100)}};
  game.In([&] { RevealChest(chest); });
  Recover();  // it is asked for again, and answered as before
  TakeWhatIsInIt(game);
  game.Play(5);
  EXPECT_EQ(Seen(game, DICE, 1).level, 1);
  EXPECT_EQ(Seen(game, DICE, 1).count, 3);
}

TEST_F(ItemsTest, ADoubleTapDoesNotPayForTheNextLevelAsWell) {
  Driver game(far.phone);
  Begin(game);
  Give(DICE, 1, 5 + 5 + 8);
  game.In([] { ItemRequests::Instance()->GetUserInventory(); });
  game.Play(1);
  game.Tap("item1/body");
  game.Tap("btnOffer");
  // Here the answers do arrive. The second tap comes so soon that it has to count as part of the
  // first, while the one after a second of play is meant and leads to level 2.
  game.Tap("btnOffer");
  game.Play(1);
  EXPECT_EQ(AtServer(DICE, 1).level, 1);
  game.Tap("btnOffer");
  game.Play(1);
  EXPECT_EQ(AtServer(DICE, 1).level, 2);
  ExpectSameMoney(game);
}

TEST_F(ItemsTest, AnotherPhoneHasBoughtItBefore) {
  Driver game(far.phone);
  Begin(game);
  game.Tap("tabButtons/boards");
  // The board is bought directly at the server, as another phone would do it, so this game still
  // offers it for sale.
  auto account = Account();
  ::Items(far.server, account).Buy(THEME, 2);
  game.Tap("item2/foot");
  game.Play(2);
  // The one payment is that of the other phone. The tap here has to cost nothing, bring the board
  // into the game and say why nothing was bought.
  EXPECT_EQ(Paid("item items.candy"), 1);
  EXPECT_EQ(Seen(game, THEME, 2).state, PURCHASED);
  EXPECT_EQ(game.Text("txtMessage"), "This has just changed. Look again!");
  ExpectSameMoney(game);
}

TEST_F(ItemsTest, AWatchedVideoCountsAlthoughTheGameEndsBeforeItsAnswer) {
  auto watch = [](Driver& game) {
    int before = Seen(game, AVATAR, 24).count;
    WatchVideo(game, "item24/foot");
    // The count that the game shows has to grow after the video, and this waits for that and not
    // for the server's answer.
    game.Until([&] { return Seen(game, AVATAR, 24).count > before; });
    game.Play(1);
  };
  {
    // The block ends the first game while the answer to its second video is still missing. The
    // next game starts on the same phone, so what the first one left there is still to be found.
    Driver game(far.phone);
    Begin(game);
    game.Tap("tabButtons/pictures");
    watch(game);
    EXPECT_EQ(AtServer(AVATAR, 24).count, 1);
    Lose("watch_ad/4/24");
    watch(game);
    EXPECT_EQ(Seen(game, AVATAR, 24).count, 2) << "the player has watched two";
  }
  Recover();
  Driver game(far.phone);
  OpenItems(game, "pictures");
  EXPECT_EQ(AtServer(AVATAR, 24).count, 2);
  EXPECT_EQ(Seen(game, AVATAR, 24).count, 2);
  // Two videos are counted by now, and the third one completes the picture. Had one been lost with
  // the first game, it would stay locked here.
  watch(game);
  game.Tap("okBtn");
  EXPECT_EQ(Seen(game, AVATAR, 24).state, PURCHASED);
}

TEST_F(ItemsTest, AChestBoughtBesideALockedItemLeadsBackToAllOfThem) {
  Driver game(far.phone);
  Begin(game);
  game.Tap("item6/body");
  game.Tap("chestParent/ItemChest(Clone)");
  game.Tap("m_PurchaseButton");
  TakeWhatIsInIt(game);
  EXPECT_FALSE(game.Shows("LargeItem(Clone)"));
  ExpectSameMoney(game);
  // The chest can hold cards for other dice than the one beside which it was bought, so the first
  // twelve are compared with the server one by one.
  for (int id = 0; id < 12; ++id) {
    auto seen = Seen(game, DICE, id), real = AtServer(DICE, id);
    EXPECT_EQ(seen.count, real.count) << id;
    EXPECT_EQ(seen.state, real.state) << id;
  }
}

TEST_F(ItemsTest, TheChestsBesideAnItemAreThoseOnSaleNow) {
  Driver game(far.phone);
  Begin(game);
  // An outdated number is put into the chests that the game already holds. Opening an item has to
  // bring the present one, so the text has to become 40 and not stay at 7.
  game.In([] { OfPlayer<StoreChests>().storeChestsConfig.data.at(0).P.A = 7; });  // known from before
  game.Tap("item1/body");
  EXPECT_TRUE(game.Until([&] { return game.Text("textPurchaseCost") == "40"; }));
  game.Back();
  game.Tap("home");
  // Eight cards are as many as this frame needs, so no chest may be offered beside it. OpenItems
  // goes through the menu again and lets the game hear of them.
  Give(FRAME, 5, 8);
  OpenItems(game, "frames");
  game.Tap("item5/body");
  EXPECT_FALSE(game.Shows("ItemChest(Clone)")) << "this one needs no more cards";
}

TEST_F(ItemsTest, WhoLeavesBeforeTheAnswerFindsABadgeWhereItIs) {
  Driver game(far.phone);
  Begin(game);
  game.Tap("tabButtons/boards");
  game.Play(0.5);
  Lose("purchase_item/3/2");
  game.Tap("item2/foot");
  // The page is left before the purchase is answered, so nobody sees the board arrive. The badge
  // on its tab has to tell of it, and goes once that tab is opened.
  game.Tap("home");
  game.Play(2);
  Recover();  // it is asked for again
  game.Play(10);
  game.Tap("inventory");
  game.Play(1);
  EXPECT_TRUE(game.Find("tabButtons/boards/badge")->IsActive());
  game.Tap("tabButtons/boards");
  EXPECT_FALSE(game.Find("tabButtons/boards/badge")->IsActive());
  EXPECT_EQ(Seen(game, THEME, 2).state, PURCHASED);
  EXPECT_EQ(Paid("item items.candy"), 1);
}

TEST_F(ItemsTest, ABadgeStaysUntilItsOwnPageIsSeen) {
  Driver game(far.phone);
  NewPlayer(game);
  game.Play(3);
  game.In([] {
    // The dice are marked as new directly and the page is opened at the pictures. Opening the page
    // alone may not clear the badge, only a look at the tab of the dice.
    OfPlayer<EquipmentDataRoot>().fresh.emplace(DICE, 1);
    PanelEquipment::Open(AVATAR);
  });
  game.Play(1);
  EXPECT_TRUE(game.Find("tabButtons/dice/badge")->IsActive());
  game.Tap("tabButtons/dice");
  EXPECT_FALSE(game.Find("tabButtons/dice/badge")->IsActive());
}

TEST_F(ItemsTest, LentDiceGoBackWhenTheirTimeIsOver) {
  Driver game(far.phone);
  Begin(game);
  auto account = Account();
  ::Items(far.server, account).Lend(DICE, 8, 60 * Milliseconds::kSecond);
  game.In([] { ItemRequests::Instance()->GetUserInventory(); });
  game.Play(1);
  game.Tap("item8/body");
  game.Tap("btnEquip");
  game.Play(1);
  EXPECT_EQ(game.In([] { return ThePlayer().equippedItem.diceId; }), 8);
  game.Play(62);
  EXPECT_EQ(Seen(game, DICE, 8).state, LOCKED);
  EXPECT_EQ(game.In([] { return ThePlayer().equippedItem.diceId; }), 0);
  game.Back();
  game.Play(1);
  EXPECT_FALSE(game.Find("item8/objInUse")->IsActive());
}

TEST_F(ItemsTest, WhoHasTooLittleIsLedToMore) {
  Driver game(far.phone);
  Begin(game);
  auto account = Account();
  // Taking away exactly what the account holds leaves no gems, whatever a new player starts with.
  far.server.players.Book(account, {.gems = -account.profile.gems}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Tap("tabButtons/boards");
  game.Play(1);
  game.Tap("item1/body");
  game.Tap("btnOffer");
  EXPECT_TRUE(
      game.Until([] { return bool(ScreenFlow::Instance()->Find(EPopup::INSUFFICIENT_CURRENCY_POPUP)); }));
  EXPECT_EQ(AtServer(THEME, 1).state, LOCKED);

  // For an upgrade they only hear what is missing.
  game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  // The ten cards are enough for level 1, so the missing coins are what stops the upgrade.
  Give(DICE, 1, 5 + 5);
  // The account is read again, because the copy from above may not hold the coins as they are now.
  account = Account();
  far.server.players.Book(account, {.coins = -account.profile.coins}, "test");
  game.In([] {
    LoginManager::Instance()->GetUserProfile();
    ItemRequests::Instance()->GetUserInventory();
  });
  game.Tap("tabButtons/dice");
  game.Play(1);
  game.Tap("item1/body");
  game.Tap("btnOffer");
  game.Play(0.5);
  EXPECT_EQ(game.Text("txtMessage"), "Not enough coins for this!");
  EXPECT_FALSE(game.Shows("InsufficientCurrencyPopup(Clone)"));
  EXPECT_EQ(AtServer(DICE, 1).level, 0);
}

}  // namespace
