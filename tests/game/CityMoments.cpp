#include "city/CityMoments.h"

#include <gtest/gtest.h>

#include <optional>

#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "city/BusinessController.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "net/LoginManager.h"
#include "server/City.h"
#include "tests/driver/NewPlayer.h"

namespace {

MapAPIController& Map() {
  return *MapAPIController::Instance();
}

// A player with many bricks, who comes and goes.
class BigMoments : public testing::Test {
 protected:
  BigMoments() {
    game.emplace(Start{.data = phone.data});
    id = NewPlayer(*game);
    game->Play(5);
    auto account = *game->Server().players.Find(id);
    game->Server().players.Book(account, {.bricks = 5000}, "test");
    FetchAll();
  }
  void FetchAll() {
    game->In([] {
      LoginManager::Instance()->GetUserProfile();
      Map().FetchPlayersCity();
    });
    game->Play(3);
  }
  // All before that business is finished, and so are these levels of it. The map hasn't shown any of it.
  void HaveBuilt(int business, std::vector<int> levels) {
    auto account = *game->Server().players.Find(id);
    ::City city(game->Server(), account);
    city.kept.business = business;
    city.kept.levels = std::move(levels);
    city.kept.hasBank = true;
    city.Save();
    FetchAll();
  }
  void CloseAndStart() {
    game.reset();
    game.emplace(Start{.data = phone.data});
    EXPECT_TRUE(game->Until([&] { return game->Shows("MainMenuScreen") && ThePlayer().UserId() == id; }));
    game->Play(5);
  }
  void EnterMap() {
    // Past what the menu asks those who come back.
    game->In([] { MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud); });
    EXPECT_TRUE(game->Until([&] { return IsIn(EScene::Map) && game->Shows("MapUIScreen"); }));
  }
  bool IsQuiet() {
    return game->Until([] {
      auto map = MapSceneController::Instance();
      return map && !map->IsHeld() && ScreenFlow::Instance()->CurrentActiveScreen() == "MapUIScreen";
    });
  }
  StructureState StateOf(int business) {
    return game->In([&] { return BusinessController::StateOf(*Map().GetBusinessData(business)); });
  }
  // Through the book of cities, where that lies between them.
  void GoOnToTheNextCity() {
    game->Tap("nextButton");
    game->Play(1);
    if (game->Shows("BookMapScreen")) EnterMap();
  }
  void FinishBusiness(const std::string& place) {
    game->Tap(place);
    game->Tap("building5/QuickBuild(Clone)/hammer");
    game->Tap("building5/QuickBuild(Clone)/info");
    game->Tap("BtnTapToStart");
    game->Tap("BtnNext");
    auto isOver = [&] { return game->Shows("mapGrid"); };
    for (int tap = 0; tap < 40 && !isOver(); ++tap) {
      game->Play(2);
      for (auto button : {"claimBtn", "touch"})
        if (game->Shows(button)) {
          game->Tap(button);
          break;
        }
    }
    EXPECT_TRUE(isOver());
  }

  Installation phone;
  std::optional<Driver> game;
  std::string id;
};

TEST_F(BigMoments, ANewPlayersBankAndFirstPlotAreClearedOneAfterTheOther) {
  EnterMap();
  EXPECT_EQ(StateOf(1), StructureState::Unbuilt);
  game->Tap("btn_Build");  // once it is cleared
  game->Tap("buildBtn");
  EXPECT_TRUE(game->Until([&] { return StateOf(1) == StructureState::OpenForConstruction; }));
  game->Tap("business1");
  EXPECT_TRUE(game->Until([&] { return game->Shows("BtnBusiness"); }));
}

TEST_F(BigMoments, TheRoadGoesOnThroughTheLastBusinessOfACityIntoTheNext) {
  HaveBuilt(3, {4, 4, 4, 4, 3});
  EnterMap();
  FinishBusiness("business3");
  EXPECT_TRUE(game->Until([&] { return game->Shows("CityCompletionScreen"); }));
  EXPECT_EQ(game->Text("title"), "Shore");
  game->Back();
  EXPECT_TRUE(game->Shows("CityCompletionScreen"));
  GoOnToTheNextCity();
  game->Tap("tapToContinueButton");
  EXPECT_TRUE(game->Until([&] { return StateOf(4) == StructureState::OpenForConstruction; }));
  game->Tap("business1");
  EXPECT_TRUE(game->Until([&] { return game->Text("BussinessNameText") == "Library"; }));
}

TEST_F(BigMoments, TheMapEndsWithAllOfItStanding) {
  HaveBuilt(17, {4, 4, 4, 4, 3});
  EnterMap();
  game->Tap("tapToContinueButton");
  FinishBusiness("business2");
  GoOnToTheNextCity();
  EXPECT_TRUE(game->Until([&] { return IsIn(EScene::Map) && game->Shows("MapUIScreen"); }));
  game->Play(8);
  EXPECT_TRUE(IsQuiet());
  EXPECT_EQ(StateOf(17), StructureState::Finished);
  EXPECT_FALSE(game->Shows("CityIntroductionScreen"));
}

TEST_F(BigMoments, AMomentThatThePlayerIsTakenAwayFromBeginsAnew) {
  HaveBuilt(1, {});
  for (double seen : {0.5, 2.5, 3.}) {
    EnterMap();
    EXPECT_TRUE(game->Until([] { return MapSceneController::Instance()->IsHeld(); }));
    game->Play(seen);
    game->In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud); });
    EXPECT_TRUE(game->Until([] { return IsIn(EScene::Menu); }));
    game->Play(3);
    EXPECT_EQ(StateOf(1), StructureState::Unbuilt);
  }
  EnterMap();
  EXPECT_TRUE(game->Until([&] { return StateOf(1) == StructureState::OpenForConstruction; }));
}

// Whatever the player closes the game over, or leaves, comes again at their next visit, and nothing of it
// twice.
TEST_F(BigMoments, NothingIsLostWhenTheGameIsClosedInTheMiddle) {
  HaveBuilt(3, {4, 4, 4, 4, 3});
  EnterMap();
  EXPECT_TRUE(IsQuiet());
  HaveBuilt(4, {});  // the last tap is the last that the phone hears of
  CloseAndStart();
  EnterMap();
  EXPECT_TRUE(game->Until([] { return MapSceneController::Instance()->IsHeld(); }));
  EXPECT_EQ(StateOf(3), StructureState::Reveal);
  CloseAndStart();  // during the reveal
  EnterMap();
  EXPECT_TRUE(game->Until([&] { return game->Shows("CityCompletionScreen"); }));
  CloseAndStart();
  EnterMap();
  GoOnToTheNextCity();
  EXPECT_TRUE(game->Until([&] { return game->Shows("CityIntroductionScreen"); }));
  CloseAndStart();
  EnterMap();
  game->Tap("tapToContinueButton");
  EXPECT_TRUE(game->Until([&] { return !OfPlayer<CityMoments>().needToDisplayAnimationForNewCity(); }));
  EXPECT_EQ(StateOf(4), StructureState::Unbuilt);
  CloseAndStart();  // before the plot is cleared
  EnterMap();
  EXPECT_TRUE(game->Until([&] { return StateOf(4) == StructureState::OpenForConstruction; }));
  CloseAndStart();
  EnterMap();
  game->Play(5);
  EXPECT_FALSE(game->In([] { return MapSceneController::Instance()->IsHeld(); })) << "all has been seen";
}

}  // namespace
