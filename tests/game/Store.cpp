/*
 * Buys gems, offers, chests and the end of ads through the phone's shop, and checks that what is
 * paid for comes once, even when answers get lost, the game is closed or the player logs out.
 * Store keeps a FarServer whose middleman can harm one kind of request; Visit starts the game on
 * its phone, and the server's money is compared with what the screen shows. StoreAtTheTable does
 * the same from a match and from the lobby, where a smaller store opens over the game.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "app/EventKeys.h"
#include "app/GameConfig.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "match/LudoController.h"
#include "match/setup/MatchOrder.h"
#include "menu/LastMatch.h"
#include "phone/PhoneShop.h"
#include "server/Operator.h"
#include "store/InGameStorePopup.h"
#include "store/PurchaseRecords.h"
#include "store/WayToStore.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"
#include "tests/driver/TakeReward.h"

namespace {

// The server and the phone's data belong to the fixture, so a game can be closed and started again
// within a test. AtServer needs the player that Visit fills in.
struct Store : testing::Test {
  FarServer far;
  std::string player;

  // On the page with the gems.
  std::unique_ptr<Driver> Visit() {
    auto game = std::make_unique<Driver>(far.phone);
    // A phone that knows its player keeps it; otherwise a new one is made.
    player = game->In([] { return !ThePlayer().IsKnown(); }) ? NewPlayer(*game) : WhoIsAtHome(*game);
    game->Play(2);
    return game;
  }
  // Ends on the page of the phone's shop, where the test goes on with btnPay, btnCancel or
  // btnFail.
  void OpenGems(Driver& game) {
    game.Tap("store");
    game.Tap("tabButtons/gems");
    game.Tap("gemsPackParent/StorePack(Clone)/card");
  }
  Money AtServer() { return MoneyAt(far.server, player); }
};

// The gems in the pack that OpenGems taps.
constexpr int kSmallestPack = 20;

TEST_F(Store, APackComesOnceHoweverTheAnswersFare) {
  auto game = Visit();
  far.middleman.only = NetworkConstant::bookPurchase;
  Money before = AtServer();
  OpenGems(*game);
  using enum Middleman::Harm;
  // In each round the server has booked the 20 gems by the end of Play(12), but only without harm
  // does the phone know it and show the success. Over the four rounds that makes 80, not more.
  for (auto harm : {None, Late, CutOff, Fails}) {
    SCOPED_TRACE(int(harm));
    far.middleman.harm = harm;
    game->Tap("btnPay");
    game->Play(12);
    before.gems += kSmallestPack;
    EXPECT_EQ(AtServer(), before);
    EXPECT_EQ(game->Shows("IapSuccess(Clone)"), harm == None);
    // With the line whole again, the phone's next try has to bring the success without a second
    // booking.
    far.middleman.harm = None;
    game->Tap("btnCollect");
    EXPECT_TRUE(game->Until([&] { return MoneyShown(*game) == before; }));
    // Gives a repeated answer time to show the success again, which it mustn't.
    game->Play(12);
    EXPECT_FALSE(game->Shows("IapSuccess(Clone)")) << "it is told once";
    // Opens the shop's page again for the next round's btnPay.
    game->Tap("gemsPackParent/StorePack(Clone)/card");
  }
}

TEST_F(Store, WhoClosesTheGameAfterPayingFindsThePackAtHome) {
  auto game = Visit();
  Money before = AtServer();
  OpenGems(*game);
  far.middleman.only = NetworkConstant::bookPurchase;
  far.middleman.harm = Middleman::Harm::Late;
  game->Tap("btnPay");
  // Closed right after paying, before the late answer. The reset also has to come before the new
  // Driver is made: a plain assignment would build the second game on the same phone while the
  // first still ran.
  game.reset();
  far.middleman.harm = Middleman::Harm::None;
  game = std::make_unique<Driver>(far.phone);
  EXPECT_TRUE(game->Until([&] { return game->Shows("IapSuccess(Clone)"); }));
  before.gems += kSmallestPack;
  game->Tap("btnCollect");
  EXPECT_TRUE(game->Until([&] { return MoneyShown(*game) == before; }));
  EXPECT_EQ(AtServer(), before);
}

TEST_F(Store, WhatIsPaidForAfterALogoutIsStillTheBuyers) {
  auto game = Visit();
  Money before = AtServer();
  OpenGems(*game);
  auto leave = [] {
    LoginManager::Instance()->LogoutClicked();
    LoginScreen::Open();
  };
  game->In(leave);  // the shop's page lies over that as well
  // Paid when the buyer is already logged out, so the purchase has to remember whose it is.
  game->Tap("btnPay");
  game->Tap("BtnGoogleLogins");
  game->Tap("Diego");
  EXPECT_NE(WhoIsAtHome(*game), player);
  game->Play(5);
  // The other account is told nothing, and the buyer's account has nothing yet either. The pack
  // waits on the phone until its buyer is back.
  EXPECT_FALSE(game->Shows("IapSuccess(Clone)"));
  EXPECT_EQ(AtServer(), before);
  game->In(leave);
  // Playing as guest brings back the same player as before, as the next line checks, and with it
  // the pack that was paid for.
  PlayAsGuest(*game);
  EXPECT_EQ(WhoIsAtHome(*game), player);
  game->Tap("btnCollect");
  before.gems += kSmallestPack;
  EXPECT_TRUE(game->Until([&] { return MoneyShown(*game) == before; }));
  EXPECT_EQ(AtServer(), before);
}

TEST_F(Store, WhoeverLeavesTheShopPaysNothing) {
  auto game = Visit();
  Money before = AtServer();
  OpenGems(*game);
  // Three ways out follow: cancelling, which brings no message of failure, the back key, and a
  // payment that fails, which does bring one.
  game->Tap("btnCancel");
  game->Play(1);
  EXPECT_FALSE(game->Shows("IapFailed(Clone)"));
  game->Tap("gemsPackParent/StorePack(Clone)/card");
  game->Back();
  game->Tap("gemsPackParent/StorePack(Clone)/card");
  game->Tap("btnFail");
  game->Tap("IapFailed(Clone)/panel/btnOk");
  EXPECT_EQ(AtServer(), before);
}

TEST_F(Store, TheEndOfAdsIsPaidOnceAlsoWhileTheServerIsOutOfReach) {
  auto game = Visit();
  game->Tap("store");
  game->Tap("tabButtons/offers");
  game->Tap("noAds/card");
  far.middleman.only = NetworkConstant::bookPurchase;
  far.middleman.harm = Middleman::Harm::Unheard;
  game->Tap("btnPay");
  game->Play(14);
  // A second tap on what is already paid for must lead to the message and not to the page where
  // one pays.
  game->Tap("noAds/card");
  EXPECT_FALSE(game->Shows("btnPay"));
  EXPECT_EQ(game->Text("txtMessage"), "Paid! It comes as soon as the server answers.");
  far.middleman.harm = Middleman::Harm::None;
  game->Tap("btnCollect");
  EXPECT_TRUE(game->Until([&] { return !game->Shows("noAds"); }));
}

TEST_F(Store, TheEndOfAdsThatAnotherPhoneHasBoughtIsNotSoldAgain) {
  auto game = Visit();
  game->Play(5);
  auto account = *far.server.players.Find(player);
  account.profile.noAds = 1;
  // Changed only at the server. The test doesn't tell the phone, so the store must learn of it
  // before it shows the offers.
  far.server.players.Save(account);
  game->Tap("store");
  game->Tap("tabButtons/offers");
  EXPECT_FALSE(game->Shows("noAds"));
}

TEST_F(Store, AnOfferBringsItsPartsAndMakesRoomForNone) {
  auto game = Visit();
  std::string answer;
  ASSERT_TRUE(Operator(far.data + "/server", ASSETS).Do({"store-offer"}, answer)) << answer;
  far.server.players.Find(player);
  game->Tap("store");
  game->Tap("tabButtons/offers");
  game->Tap("noAds/card");
  game->Tap("btnPay");
  game->Tap("btnCollect");
  EXPECT_TRUE(game->Until([&] { return !game->Shows("noAds"); })) << "there are no ads any more";
  game->Tap("offer/card");
  game->Tap("btnPay");
  game->Tap("btnCollect");
  // Both things on the page are bought by now, so the notice that more is coming takes their
  // place.
  EXPECT_TRUE(game->Until([&] { return game->Shows("offersComingsoon"); }));
  EXPECT_FALSE(game->Shows("offer"));
}

TEST_F(Store, AChestIsPaidOnceAndOpens) {
  auto game = Visit();
  auto account = *far.server.players.Find(player);
  far.server.players.Book(account, {.gems = 100}, "ordered");
  game->Tap("store");
  game->Tap("tabButtons/chests");
  far.middleman.only = NetworkConstant::PurchaseChest;
  far.middleman.harm = Middleman::Harm::Late;
  // Read after the 100 gems were booked. The chest costs 40, so a claim that was charged again
  // after the late answer would show as 80 missing.
  int64_t gems = AtServer().gems;
  game->Tap("ChestPakParent/StoreChest(Clone)/purchaseButton");
  game->Play(2);
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game->Until([&] { return game->Shows("ChestReveal(Clone)"); }));
  EXPECT_EQ(AtServer().gems, gems - 40);
}

TEST_F(Store, AChestThatIsBoughtInTheCityOpensThere) {
  auto game = Visit();
  game->Tap("btnBrassmoor");
  ASSERT_TRUE(game->Until([&] { return game->Shows("MapUIScreen"); }));
  game->Play(2);
  // Opened straight at the chests, without leaving the city; the scene must still be the map when
  // the chest has been emptied.
  game->In([] { OpenStore(StoreScreenTabs::Chest); });
  game->Tap("purchaseButton");
  TakeWhatIsInIt(*game);
  EXPECT_TRUE(game->In([] { return IsIn(EScene::Map); }));
  EXPECT_EQ(MoneyShown(*game), AtServer());
}

TEST_F(Store, EveryWayToMoreLeadsToItsPage) {
  auto game = Visit();
  auto title = [&] { return game->Find("StorePage")->FindBelow("title")->Get<::Text>()->Shown(); };
  for (auto& [counter, page] :
       {std::pair("btn_GemsBuy", "Gems"), {"btn_EnergyBuy", "Energy"}, {"btn_CoinsBuy", "Coins"}}) {
    // Leaves the store page of the round before, so that the counter is tapped from home and the
    // page that shows is a new one.
    game->Tap("home");
    game->Tap(counter);
    EXPECT_TRUE(game->Until([&] { return game->Shows("StorePage"); }));
    EXPECT_EQ(title(), page);
  }
}

// Nothing is on the shelves that the phone's shop doesn't know.
TEST_F(Store, EverythingHasAPrice) {
  auto game = Visit();
  std::vector<std::string> products{kNoAdsProduct};
  game->In([&] {
    auto& config = TheConfig();
    for (auto& band : config.iap.coinPacks)
      for (auto& pack : band.packs) products.push_back(pack.pid);
    for (auto& pack : config.iap.Gems()) products.push_back(pack.pid);
    for (auto& pack : config.iap.energyPacks.packs) products.push_back(pack.pid);
    for (auto& offer : *config.iapoffers.offerPacks)
      if (offer.price) products.push_back(offer.pid);
  });
  for (auto& product : products) EXPECT_NE(PhoneShop::PriceOf(product), "") << product;
}

// Begin starts a match from its order and waits until the dice can be thrown. The controller is
// null until the table is there, so that is tested first. ASSERT_TRUE needs a function that
// returns void, and a failure leaves Begin but not the test that called it.
struct StoreAtTheTable : Store {
  void Begin(Driver& game, const char* match) {
    game.In([&] { MatchOrder::From(match)->Begin(); });
    ASSERT_TRUE(game.Until([] {
      auto ludo = LudoController::Instance();
      return ludo && ludo->Machine().Is(LudoStateType::DiceInputState);
    }));
  }
};

TEST_F(StoreAtTheTable, GemsAreBoughtWhileTheMatchGoesOn) {
  auto game = Visit();
  Begin(*game, "online,2");
  Money before = AtServer();
  game->Tap("btnGems");
  // Noted while the store lies over the table: the turn can only change if the match goes on
  // behind it.
  int turn = game->In([] { return TheBoard().CurrTurn(); });
  EXPECT_TRUE(game->Until([&] { return TheBoard().CurrTurn() != turn; })) << "nobody waits for the buyer";
  game->Tap("packs/TablePack(Clone)/card");
  game->Tap("btnPay");
  game->Tap("btnCollect");
  EXPECT_TRUE(game->Until([&] { return MoneyShown(*game).gems == before.gems + kSmallestPack; }));
  EXPECT_TRUE(game->Shows("InGameStore(Clone)")) << "they may want more";
  game->Play(1);
  game->Back();
  EXPECT_TRUE(game->Until([&] { return !game->Shows("InGameStore(Clone)"); }));
}

TEST_F(StoreAtTheTable, OfWhatIsOfferedOnePackIsEnough) {
  auto game = Visit();
  constexpr int kMissing = 1000;  // more than the packs bring that are always there
  // The second argument is the total that is needed, not what is missing, so 1000 is added to the
  // gems at hand.
  game->In([] { InGameStorePopup::Show(GACHA::CurrencyType::GEMS, ThePlayer().gems + kMissing); });
  int most = 0;
  for (auto& pack : game->Find("packs")->Children()) {
    std::string amount = pack->FindBelow("txtQty")->Get<Text>()->Shown();
    // stoi stops at the first comma: "1,200" would count as 1, while "1200" is read whole.
    std::erase(amount, ',');
    most = std::max(most, std::stoi(amount));
  }
  EXPECT_GE(most, kMissing);
}

TEST_F(StoreAtTheTable, ALobbyAfterAResultOffersWhatIsMissing) {
  auto game = Visit();
  game->In([] {
    // Stands in for a match just finished: the menu reads it and opens the lobby for two.
    TheLastMatch().nextGameState = NextGameState::GOTOONLINE2P;
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
  });
  ASSERT_TRUE(game->Until(
      [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineMultiplayerLobbyScreen"; }));
  game->Play(2);
  auto account = *far.server.players.Find(player);
  far.server.players.Book(account, {.coins = -account.profile.coins}, "spent");
  // The booking emptied only the server's account, so the phone's purse is emptied too. Otherwise
  // btnPlay would still find enough coins and no store would open.
  game->In([] { Of<Purse>().Take({.coins = 0}); });
  game->Tap("btnPlay");
  game->Tap("packs/TablePack(Clone)/card");
  game->Tap("btnPay");
  game->Tap("btnCollect");
  // At the table the store stayed open after a purchase; here it was opened for a missing sum and
  // closes once that is covered.
  EXPECT_TRUE(game->Until([&] { return !game->Shows("InGameStore(Clone)"); })) << "there is enough now";
  game->Tap("btnPlay");
  EXPECT_TRUE(game->Until([] { return IsIn(EScene::Ludo); }));
}

}  // namespace
