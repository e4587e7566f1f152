/*
 * Plays a player who raises buildings with bricks, and compares what the game shows with what its
 * server has kept. Have and HaveBuilt change the account directly at the server and then make the
 * game fetch it, as it would otherwise go on with its older copy. Enter leads over the map into a
 * business, where the buildings are tapped. Once a business is complete, the party, BtnNext and
 * the chests follow in this order before the map is back.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "city/CityMoments.h"
#include "city/MapAPIController.h"
#include "city/business/IslandBuilding.h"
#include "city/business/IslandController.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "net/PlayerProfile.h"
#include "server/City.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/QuickTaps.h"

namespace {

// A player in the business that they build.
class Business : public testing::Test {
 protected:
  // Each test starts in the first business with nothing built, whatever the player's first steps
  // have left there.
  Business() : id(NewPlayer(game)) {
    game.Play(5);
    HaveBuilt(1, {});
  }

  void Have(int bricks) {
    auto account = *game.Server().players.Find(id);
    // Books the difference and not the number itself: with 12 bricks in hand, Have(30) books 18,
    // and with 50 it takes 20 away.
    game.Server().players.Book(account, {.bricks = bricks - account.profile.bricks}, "test");
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    EXPECT_TRUE(game.Until([&] { return ThePlayer().bricks == bricks; }));
  }
  // All before that one is finished, and so are the first buildings of it.
  void HaveBuilt(int business, std::vector<int> levels) {
    auto account = *game.Server().players.Find(id);
    ::City city(game.Server(), account);
    city.kept.business = business;
    city.kept.levels = std::move(levels);
    city.kept.hasBank = true;
    city.Save();
    // One star for each business before this one. They are added to those already there, so a test
    // should go beyond the first business only once.
    game.Server().players.Book(account, {.bStars = business - 1}, "test");
    game.In([] { MapAPIController::Instance()->FetchPlayersCity(); });
    EXPECT_TRUE(
        game.Until([&] { return OfPlayer<PlayersCity>().mapUserData->curBusinessSequence == business; }));
    // They have seen all that on the map.
    game.In([] {
      auto& moments = OfPlayer<CityMoments>();
      moments.Revealed();
      moments.Introduced();
      moments.Cleared();
    });
  }
  // The place is counted within the city, not over all businesses: the sixth one is entered as
  // business3.
  void Enter(const std::string& place) {
    game.Tap("btnBrassmoor");
    EXPECT_TRUE(game.Until([&] { return game.Shows("ground"); }));
    game.Play(3);
    game.Tap(place);
    EXPECT_TRUE(game.Until([&] { return game.Shows("BtnBusiness"); }));
    game.Play(3);
  }
  // Whatever comes, until the map shows.
  void OpenChests() {
    auto isOver = [&] { return game.Shows("mapGrid"); };
    // At most 40 taps, two seconds apart, so a chest that never opens ends in a failed check after
    // about 80 seconds and not in an endless loop.
    for (int tap = 0; tap < 40 && !isOver(); ++tap) {
      game.Play(2);
      if (game.Shows("okBtn"))
        game.Tap("okBtn");
      else if (game.Shows("claimBtn"))
        game.Tap("claimBtn");
      else if (game.Shows("touch"))
        game.Tap("touch");
    }
    EXPECT_TRUE(isOver());
    game.Play(3);
  }
  // Looks at the business that is current at the server. After the last building has been raised
  // that may already be the next one, so ask before that.
  int LevelAtServer(size_t building) {
    auto account = *game.Server().players.Find(id);
    auto progress = ::City(game.Server(), account).Progress();
    return progress.FindBusinessUserData(progress.curBusinessSequence)
        ->allBuildingUserData.at(building)
        .curLevel;
  }

  // Must stay above id, whose initialiser already plays with it.
  Driver game;
  std::string id;
};

TEST_F(Business, ABuildingIsRaisedOnceHoweverOftenThePlayerTaps) {
  Have(30);
  Enter("business1");
  game.Tap("BtnBusiness");
  game.In([&] {
    // All three calls come in one go with the tap still under way, so no answer can arrive between
    // them. One level costs one brick here, which leaves 29 of 30.
    for (int i = 0; i < 3; ++i) IslandController::Instance()->islands[0]->Upgrade();
  });
  game.Play(6);
  EXPECT_EQ(LevelAtServer(0), 1);
  EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), 29);
  // Five buildings with four levels each make the 20.
  EXPECT_EQ(game.Text("finishedText"), "1/20");
  EXPECT_FALSE(game.Shows("BuildScreen")) << "they see it grow";
}

TEST_F(Business, WhoeverWaitsInTheListCanRaiseTheSameBuildingAgain) {
  Have(30);
  Enter("business1");
  for (int level = 1; level <= 2; ++level) {
    game.Tap("BtnBusiness");  // the second time while it still grows
    // The button has to become usable while the building still grows from the first tap, which is
    // why half a second is enough between the levels.
    EXPECT_TRUE(game.Until([&] { return game.Find("buildBtn")->Get<Button>()->IsUsable(); }));
    game.Tap("buildBtn");
    game.Play(0.5);
    EXPECT_EQ(LevelAtServer(0), level);
  }
}

TEST_F(Business, ARefusedBuildingKeepsItsBricksAndItsButton) {
  Have(30);
  Enter("business1");
  auto account = *game.Server().players.Find(id);
  // Spent at the server only and not fetched, so the game still believes in its 30 bricks and
  // sends an order that the server must refuse.
  game.Server().players.Book(account, {.bricks = -30}, "spent elsewhere", "test");
  game.Tap("BtnBusiness");
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnGo"); })) << "and learns where more are";
  EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), 30);
  game.Back();
  // The build screen is still open behind the popup, so the same button must work again once there
  // are bricks.
  Have(30);
  game.Tap("buildBtn");
  game.Play(6);
  EXPECT_EQ(LevelAtServer(0), 1);
}

TEST_F(Business, WhatTheOtherPhoneHasBuiltIsShownAndNotPaidAgain) {
  Have(30);
  Enter("business1");
  // Built straight at the server without telling the game, which still shows level 0 when it sends
  // its own order. The level and the price must then count once, not twice.
  auto account = *game.Server().players.Find(id);
  ::City(game.Server(), account).Build("1-1");
  game.Tap("BtnBusiness");
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([&] { return game.Text("finishedText") == "1/20"; }));
  game.Play(3);
  EXPECT_EQ(LevelAtServer(0), 1);
  EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), 29);
}

TEST_F(Business, WhenNobodyAnswersThePlayerMayTryAgain) {
  Have(30);
  Enter("business1");
  game.Tap("BtnBusiness");
  // The order is on its way when the server stops, so it may or may not have been carried out.
  // After 40 seconds the game must have given up waiting and set the building free.
  game.In([] { IslandController::Instance()->islands[0]->Upgrade(); });
  game.StopServer();
  game.Play(40);
  EXPECT_FALSE(game.In([] { return IslandController::Instance()->islands[0]->isBuilding; }));
  EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), 30);

  // Whether the server had built it or not: from now on both know the same.
  game.StartServer();
  game.Play(20);
  game.In([] { IslandController::Instance()->islands[0]->Upgrade(); });
  game.Play(10);
  // At least 1 and not exactly 1: if the first order did get through, the second may have raised
  // the building once more. What counts is that both sides agree on level and bricks.
  EXPECT_GE(LevelAtServer(0), 1);
  EXPECT_EQ(game.In([] { return IslandController::Instance()->islands[0]->Progress().curLevel; }),
            LevelAtServer(0));
  EXPECT_EQ(game.In([] { return ThePlayer().bricks; }), game.Server().players.Find(id)->profile.bricks);
}

TEST_F(Business, QuickBuildShowsWhatItCostsBeforeItBuilds) {
  Have(30);
  HaveBuilt(2, {1, 4, 0, 0, 0});
  Enter("business2");
  // The hammer only shows the price, and the tap on the info then builds. A quick double tap on
  // the hammer must not do both.
  TapQuickly(game, "building1/QuickBuild(Clone)/hammer");
  game.Play(1);
  EXPECT_EQ(LevelAtServer(0), 1) << "nor does it build for a double tap";
  EXPECT_FALSE(game.Find("building2/QuickBuild(Clone)/info")->IsShown()) << "it is complete";
  // The first building stands at level 1 and so goes to 2; the second is at 4, the top, and offers
  // nothing.
  game.Tap("building1/QuickBuild(Clone)/info");
  game.Play(6);
  EXPECT_EQ(LevelAtServer(0), 2);
}

TEST_F(Business, ItsPartyWaitsWhileThereIsNoConnection) {
  Have(30);
  HaveBuilt(2, {4, 4, 4, 4, 3});
  Enter("business2");
  game.Tap("building5/QuickBuild(Clone)/hammer");
  game.Tap("building5/QuickBuild(Clone)/info");
  // Opened while the last building still grows from 3 to 4, so the party falls due with the popup
  // in front. It must come after the retry and not be lost.
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET); });
  game.Play(8);
  game.Tap("btnRetry");
  game.Tap("BtnBusiness");
  game.Tap("BtnTapToStart");
}

TEST_F(Business, WhoFinishesItIsCelebratedAndGoesOnToTheNextPlot) {
  Have(200);
  Enter("business1");
  // Twenty levels, five buildings of four, finish the business. The build button is tapped without
  // naming a building, as the list leads on to the next one by itself.
  for (int i = 0; i < 20; ++i) {
    game.Tap("BtnBusiness");
    game.Tap("buildBtn");
    game.Play(5);
  }
  game.Tap("BtnTapToStart");
  EXPECT_TRUE(game.Until([&] { return game.Find("Res")->Position().y == 0; })) << "what they have is back";
  game.Tap("BtnNext");
  // Read after the party and before the chests, so that the 300 are what the chests alone have
  // brought.
  auto coins = game.In([] { return ThePlayer().coins; });
  OpenChests();
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins + 300);
  EXPECT_EQ(game.In([] { return MapAPIController::Instance()->CurBusinessData()->sequence; }), 2);
  game.Tap("business2");
  EXPECT_TRUE(game.Until([&] { return game.Shows("BussinessNameText"); }));
  EXPECT_EQ(game.Text("BussinessNameText"), "Ludo Park");
}

TEST_F(Business, WhatTheBankEarnsThenIsShownAlsoWhereThatIsHeardLate) {
  Have(200);
  HaveBuilt(2, {4, 4, 4, 4, 3});
  Enter("business2");
  game.Tap("BtnBusiness");
  game.Tap("buildBtn");
  game.Tap("BtnTapToStart");
  game.Tap("BtnNext");
  std::string shown = game.In([&] {
    // Stands in for an answer that comes late: the value is changed in the game and the event
    // raised by hand, while the business info is already there. It must take the new number over.
    OfPlayer<PlayersCity>().bankData->capacity = 777;
    MapAPIController::Instance()->onUpdateBankData();
    return game.Find("curBusinessInfo")->FindBelow("maxIcomeText")->Get<Text>()->Shown();
  });
  EXPECT_EQ(shown, "777");
}

TEST_F(Business, NobodyLeavesBeforeTheParty) {
  Have(200);
  // The last business of all is found through the map, and its place is the number of businesses
  // in its city, so the test holds when more are added.
  auto [last, place] = game.In([] {
    auto map = MapAPIController::Instance();
    auto city = map->GetCityOf(*map->GetBusinessData(map->maxBusinessSequence));
    return std::pair(map->maxBusinessSequence, city->businesses.size());
  });
  HaveBuilt(last, {4, 4, 4, 4, 3});
  Enter("business" + std::to_string(place));
  auto building = game.In([] { return IslandController::Instance()->islands[4]; });
  game.In([&] { building->Upgrade(); });
  EXPECT_TRUE(game.Until([&] { return building->IsComplete(); }));
  // The level is complete but the building still grows, so the player tries to leave just before
  // the party. It must still be there to start after the wait and the second try.
  game.Tap("BtnHome");
  EXPECT_TRUE(game.Until([&] { return !building->isBuilding; }));
  game.Press(*game.Find("BtnMainMenu"));
  game.Tap("BtnTapToStart");
}

TEST_F(Business, ItsPartyWaitsForTheLastBuilding) {
  Have(200);
  HaveBuilt(2, {4, 4, 4, 3, 3});
  Enter("business2");
  game.Tap("building4/QuickBuild(Clone)/hammer");
  game.Tap("building4/QuickBuild(Clone)/info");
  game.Play(2.8);
  // One hammer opens the price at every building that can still be raised, so the fifth needs none
  // of its own. It is started 2.8 seconds after the fourth, and the party must wait until the
  // fifth is seen at its top level too.
  game.Tap("building5/QuickBuild(Clone)/info");
  EXPECT_TRUE(game.Until([&] { return game.Shows("BtnTapToStart"); }));
  EXPECT_EQ(game.In([] { return IslandController::Instance()->islands[4]->shownLevel; }), kTopLevel);
}

TEST_F(Business, ItsRewardWaitsUntilTheConnectionIsBack) {
  Have(200);
  HaveBuilt(1, {4, 4, 4, 4, 3});
  auto coins = game.In([] { return ThePlayer().coins; });
  Enter("business1");
  game.Tap("BtnBusiness");
  game.Tap("buildBtn");
  game.Tap("BtnTapToStart");
  game.Tap("BtnNext");
  game.Play(5);  // so that nothing else has noticed yet
  game.StopServer();
  // The reward can't be fetched and the game offers a retry. It must work once the server is back,
  // and the 300 must come once, however often they were asked for.
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnRetry"); }));
  game.StartServer();
  game.Play(10);
  game.Tap("btnRetry");
  OpenChests();
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins + 300);
}

TEST_F(Business, ItsRewardIsAskedForAgainAlsoWhereOtherThingsHaveFailedBefore) {
  Have(200);
  HaveBuilt(1, {4, 4, 4, 4, 3});
  Enter("business1");
  game.Tap("BtnBusiness");
  game.Tap("buildBtn");
  game.Tap("BtnTapToStart");
  game.Tap("BtnNext");
  game.StopServer();
  // The popup is already open for another reason when the reward fails. Its one retry must ask for
  // the reward as well, or the chests never come.
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET); });
  game.Play(20);
  game.StartServer();
  game.Play(10);
  game.Tap("btnRetry");
  OpenChests();
}

TEST_F(Business, TheLastOneOfACityLeadsToTheNextCityWithAChestMore) {
  Have(200);
  HaveBuilt(6, {4, 4, 4, 4, 3});
  auto coins = game.In([] { return ThePlayer().coins; });
  Enter("business3");
  game.Tap("building5/QuickBuild(Clone)/hammer");
  game.Tap("building5/QuickBuild(Clone)/info");
  game.Tap("BtnTapToStart");
  game.Tap("BtnNext");
  OpenChests();
  auto account = *game.Server().players.Find(id);
  // More than 1500 coins have arrived at the server, while the game shows fewer until the player
  // opens the city's chest. So the two may differ here, unlike in the other tests.
  EXPECT_GT(account.profile.coins, coins + 1500);
  EXPECT_LT(game.In([] { return ThePlayer().coins; }), account.profile.coins)
      << "the city's chest is closed yet";
  EXPECT_EQ(game.In([] { return MapAPIController::Instance()->CurCityData()->name; }), "Desert");
}

}  // namespace
