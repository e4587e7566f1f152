/*
 * Plays the city map while a middleman between phone and server spoils the answers, and checks
 * that the player neither pays twice nor loses what was won. Each test first puts a city on the
 * server with Enter, then sets a harm at a chosen moment between two taps; where it lifts the harm
 * again, the game has to recover. Money is read as the game shows it, and the last test also
 * compares it with the server's books.
 */
#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/GameConfig.h"
#include "app/GameUIHandler.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "city/CityMoments.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/business/IslandBuilding.h"
#include "server/City.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

// A player on the map, whose server's answers get lost on the way.
struct LostInTheCity : testing::Test, FarServer {
  LostInTheCity() {
    id = NewPlayer(game);
    game.Play(5);
  }
  // Writes the city and the money straight into the server, then has the running client fetch both
  // again, since it has been playing with the old state from the constructor on. The stars follow
  // from the business: 1 gives 0, and 6 gives 5.
  void Enter(int bricks, int business, std::vector<int> levels, bool hasBank) {
    auto account = *server.players.Find(id);
    ::City city(server, account);
    city.kept.business = business;
    city.kept.levels = std::move(levels);
    city.kept.hasBank = hasBank;
    city.Save();
    server.players.Book(account, {.bricks = bricks, .bStars = business - 1}, "test");
    game.In([] {
      LoginManager::Instance()->GetUserProfile();
      MapAPIController::Instance()->FetchPlayersCity();
    });
    // Leaves time for both fetches to be answered before the map is loaded.
    game.Play(3);
    game.In([] {
      auto& moments = OfPlayer<CityMoments>();
      moments.Revealed();
      moments.Introduced();
      moments.Cleared();
      MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
    });
    EXPECT_TRUE(game.Until([&] { return IsIn(EScene::Map) && game.Shows("MapUIScreen"); }));
  }
  // The path is set before the harm, so that no other request is hit in between. The harm lasts
  // until a test sets it to None.
  void Lose(const char* answersTo) {
    middleman.only = answersTo;
    middleman.harm = Middleman::Harm::Late;
  }
  int64_t BricksShown() { return MoneyShown(game).bricks; }

  // Made from the base's phone, which exists before any member does, and destroyed before the
  // base, so the client is gone while the server still stands.
  Driver game{phone};
  std::string id;
};

TEST_F(LostInTheCity, TheBankIsPaidOnceAndCelebratedAllTheSame) {
  Enter(20, 1, {}, false);
  int price = game.In([] { return TheConfig().start.buildBankBricks; });
  game.Tap("bank");
  Lose(MapPaths::BUILD_SPECIAL_BUSINESS_API);
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("BuildAnimation(Clone)"); }));
  EXPECT_EQ(BricksShown(), 20 - price);
  // The harm is still on: neither a late answer nor a repeated request may take the price again.
  game.Play(5);
  EXPECT_EQ(BricksShown(), 20 - price);
}

TEST_F(LostInTheCity, WhoTapsAgainPaysNoSecondTime) {
  Enter(20, 1, {}, false);
  int price = game.In([] { return TheConfig().start.buildBankBricks; });
  game.Tap("bank");
  Lose(MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API);
  game.Tap("buildBtn");
  game.Play(12);
  middleman.harm = Middleman::Harm::None;
  game.Tap("buildBtn");
  EXPECT_TRUE(game.Until([] { return OfPlayer<PlayersCity>().bankData->isBuilt; }));
  game.Play(1);
  EXPECT_EQ(BricksShown(), 20 - price);
}

TEST_F(LostInTheCity, TheBankStandsAsSoonAsTheServerIsHeardAgain) {
  Enter(6, 1, {}, false);
  game.Tap("bank");
  middleman.harm = Middleman::Harm::CutOff;
  game.Tap("buildBtn");
  game.Play(1);
  middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([] { return OfPlayer<PlayersCity>().bankData->isBuilt; }));
  game.Play(0.1);
  EXPECT_FALSE(game.Shows("BuildBankPopup")) << "nobody is offered what they have";
}

TEST_F(LostInTheCity, ABuildingToo) {
  Enter(100, 2, {0, 0, 0, 0, 0}, true);
  game.Tap("business2");
  game.Tap("building1/QuickBuild(Clone)/hammer");
  game.Play(1);
  middleman.harm = Middleman::Harm::Late;
  game.Tap("building1/QuickBuild(Clone)/info");
  game.Play(27);
  middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(
      game.Until([&] { return game.Find("building1")->GetBelow<IslandBuilding>()->shownLevel == 1; }));
}

TEST_F(LostInTheCity, AFinishedBusinesssChestWaitsUntilTheServerHasHeardOfIt) {
  // Four buildings stand at 4 and the fifth at 3, so the single upgrade below finishes the
  // business.
  Enter(500, 2, {4, 4, 4, 4, 3}, true);
  game.Tap("btn_Build");
  game.Tap("building5/QuickBuild(Clone)/hammer");
  game.Tap("building5/QuickBuild(Clone)/info");
  game.Tap("BtnTapToStart");
  game.Tap("BtnNext");
  middleman.only = NetworkConstant::ClaimStarRewards;
  middleman.harm = Middleman::Harm::Unheard;
  game.Play(12);
  EXPECT_TRUE(game.In([] { return GameUIHandler::Instance()->IsShowingLoader(); })) << "the player waits";
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnRetry"); }));
  middleman.harm = Middleman::Harm::None;
  middleman.delay = 0.3;
  game.Play(1);
  // After the first press only 0.1 passes, less than the delay of 0.3, so the second press falls
  // while the first answer is still on its way. The button must still exist then, because what
  // Find returns is dereferenced.
  for (double wait : {0.1, 3.}) {  // twice
    game.Press(*game.Find("btnRetry"));
    game.Play(wait);
  }
  EXPECT_TRUE(game.Shows("ChestReveal(Clone)"));
}

TEST_F(LostInTheCity, TheChestOfAFinishedCityIsOpenedAllTheSame) {
  Enter(500, 6, {4, 4, 4, 4, 3}, true);
  game.Tap("business3");
  game.Tap("building5/QuickBuild(Clone)/hammer");
  Lose("/6-5");
  game.Tap("building5/QuickBuild(Clone)/info");
  game.Tap("BtnTapToStart");
  middleman.harm = Middleman::Harm::None;
  Money won = game.In([] {
    auto& chest = OfPlayer<PlayersCity>().lastUpgradeBuildingResponse.areaCompRew.CUR;
    return Money{.coins = chest.C, .gems = chest.G};
  });
  // Without a prize the comparison below would prove nothing.
  EXPECT_GT(won.coins, 0);
  Money shown = MoneyShown(game);
  // The server has already booked the chest, but the game doesn't show it yet, so the shown money
  // falls short by exactly the prize.
  EXPECT_EQ(shown += won, MoneyAt(server, id)) << "until it is opened";
}

}  // namespace
