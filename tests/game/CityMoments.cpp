/*
 * Plays the big scenes of the city map through a running game: plots being cleared, clouds
 * parting, cities completed, introduced and looked up in the book. Most tests share a fixture that
 * writes the wanted progress straight to the server, lets the phone fetch it, enters the map and
 * then taps and waits as a player would. Progress is kept in the data of the Installation, so a
 * Driver can be destroyed and another started on it to stand for closing and reopening the game.
 * What is checked is what the screen shows, the state of a business on the phone, and at times the
 * money or level at the server.
 */
#include "city/CityMoments.h"

#include <gtest/gtest.h>

#include <optional>

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/eFTUEState.h"
#include "city/BusinessController.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "city/book/CityScript.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "net/PlayerProfile.h"
#include "server/City.h"
#include "tests/driver/CityView.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tutorial/Guide.h"

namespace {

MapAPIController& Map() {
  return *MapAPIController::Instance();
}

// A player with many bricks, who comes and goes.
class BigMoments : public testing::Test {
 protected:
  // The bricks are booked at the server, so the phone knows of them only after FetchAll.
  BigMoments() {
    game.emplace(Start{.data = phone.data});
    id = NewPlayer(*game);
    game->Play(5);
    auto account = *game->Server().players.Find(id);
    game->Server().players.Book(account, {.bricks = 5000}, "test");
    FetchAll();
  }
  // Profile and city are two requests. The three seconds give both answers time to arrive before a
  // test goes on.
  void FetchAll() {
    game->In([] {
      LoginManager::Instance()->GetUserProfile();
      Map().FetchPlayersCity();
    });
    game->Play(3);
  }
  // All before that business is finished, and so are these levels of it. The map hasn't shown any of it.
  void HaveBuilt(int business, std::vector<int> levels) {
    // The account is looked up afresh, so changes saved to it earlier, such as another ftueLevel,
    // are not overwritten by an old copy. The levels count the buildings from the first: {4, 4, 4,
    // 4, 3} leaves building5 one level short, and an empty list is a plot with nothing on it.
    auto account = *game->Server().players.Find(id);
    ::City city(game->Server(), account);
    city.kept.business = business;
    city.kept.levels = std::move(levels);
    city.kept.hasBank = true;
    city.Save();
    FetchAll();
  }
  // The old Driver is gone before the next one opens the same data. Waiting for the same UserId
  // makes sure that the player was recognised and not replaced by a new one.
  void CloseAndStart() {
    game.reset();
    game.emplace(Start{.data = phone.data});
    EXPECT_TRUE(game->Until([&] { return game->Shows("MainMenuScreen") && ThePlayer().UserId() == id; }));
    game->Play(5);
  }
  // Returns as soon as the map's screen shows. A moment may just be starting then, so a test that
  // needs the map at rest asks IsQuiet afterwards.
  void EnterMap() {
    // Past what the menu asks those who come back.
    game->In([] { MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud); });
    EXPECT_TRUE(game->Until([&] { return IsIn(EScene::Map) && game->Shows("MapUIScreen"); }));
  }
  // A newcomer whose last building there has one level to go.
  void ComeToTheEndOfTheFirstCity() {
    auto account = *game->Server().players.Find(id);
    // Saved before the restart, so that the next game starts with this level. HaveBuilt comes
    // after it, because its fetch needs the new game to be running.
    account.profile.ftueLevel = int(eFTUEState::BuildFirstBuildingComplete);
    game->Server().players.Save(account);
    CloseAndStart();
    HaveBuilt(3, {4, 4, 4, 4, 3});
    EnterMap();
    TapInCity(*game, "business3");
  }
  // At rest means that the scene exists, no moment holds it and no other screen lies on top. The
  // result is false if that doesn't come about in the time Until allows.
  bool IsQuiet() {
    return game->Until([] {
      auto map = MapSceneController::Instance();
      return map && !map->IsHeld() && ScreenFlow::Instance()->CurrentActiveScreen() == "MapUIScreen";
    });
  }
  // The number counts through all cities, while the names on the map start again in each: business
  // 4 is "business1" of the second city. It must be in the map data, as the result is
  // dereferenced.
  StructureState StateOf(int business) {
    return game->In([&] { return BusinessController::StateOf(*Map().GetBusinessData(business)); });
  }
  // Up to 40 rounds of two seconds, with at most one tap in each: the first of the three buttons
  // that shows is taken. A round in which none shows just waits. The condition is asked once more
  // at the end, so running out of rounds fails the test.
  void OpenChestsUntil(const std::function<bool()>& isOver) {
    for (int tap = 0; tap < 40 && !game->In(isOver); ++tap) {
      game->Play(2);
      for (auto button : {"okBtn", "claimBtn", "touch"})
        if (game->Shows(button)) {
          game->Tap(button);
          break;
        }
    }
    EXPECT_TRUE(game->In(isOver));
  }
  // Expects the business to be open already and its fifth building to lack just the last level.
  // Chests may come after it, so the way back to the map leads through OpenChestsUntil.
  void FinishBusiness() {
    game->Tap("building5/QuickBuild(Clone)/hammer");
    game->Tap("building5/QuickBuild(Clone)/info");
    game->Tap("BtnTapToStart");
    game->Tap("BtnNext");
    OpenChestsUntil([&] { return game->Shows("mapGrid"); });
  }
  // Through the book of cities. Into the second city the player taps their way themselves.
  void GoOnToTheNextCity() {
    game->Tap("nextButton");
    EXPECT_TRUE(game->Until([&] { return game->Shows("BookMapScreen"); }));
    // Read once the book is open, when the current city is already the one being entered. Sequence
    // 2 therefore means that the player is leaving the first city.
    bool isSecond = game->In([] { return Map().CurCityData()->sequence == 2; });
    game->Tap(isSecond ? "buttonArea" : "nextButton");
    // The chest of the finished city may open on the way, so waiting alone might not be enough.
    OpenChestsUntil([&] { return IsIn(EScene::Map) && !game->Shows("BookMapScreen"); });
  }
  // For the first time in another city than the first.
  void OpenBook() {
    EnterMap();
    game->Tap("tapToContinueButton");
    EXPECT_TRUE(IsQuiet());
    game->Tap("btn_VeritcalBar");
    game->Play(1);
  }
  // Reads the stage directly, so it has to be called inside Driver::In.
  std::vector<CITY_STATUS> InTheBook() {
    std::vector<CITY_STATUS> all;
    for (auto& city : Of<Stage>().All<CityScript>()) all.push_back(city->CityStatus());
    return all;
  }

  // Declared before the game and so destroyed after it: the data must outlive the Driver that uses
  // it.
  Installation phone;
  std::optional<Driver> game;
  std::string id;
};

TEST_F(BigMoments, ANewPlayersBankAndFirstPlotAreClearedOneAfterTheOther) {
  EnterMap();
  // The first plot has to wait for the bank. It is still Unbuilt when the map opens and becomes
  // OpenForConstruction after buildBtn was tapped.
  EXPECT_EQ(StateOf(1), StructureState::Unbuilt);
  game->Tap("btn_Build");  // once it is cleared
  game->Tap("buildBtn");
  EXPECT_TRUE(game->Until([&] { return StateOf(1) == StructureState::OpenForConstruction; }));
  game->Tap("business1");
  EXPECT_TRUE(game->Until([&] { return game->Shows("BtnBusiness"); }));
}

TEST_F(BigMoments, WhoHasBegunToBuildSeesThePlotThatComesNext) {
  // Two steps, as in a real game: first business 1 is completed, then the first building of
  // business 2 gets a level. With only the first step business3 would stay hidden, as the next
  // test shows.
  HaveBuilt(1, {4, 4, 4, 4, 4});
  HaveBuilt(2, {1});  // from a match's result
  EnterMap();
  EXPECT_TRUE(IsQuiet());
  EXPECT_TRUE(game->Shows("business3"));
}

// Who taps is spared most of it.
TEST_F(BigMoments, TheCloudsPartOverThePlotThatComesAfterTheNext) {
  auto isHidden = [&] { return !game->Shows("business3"); };
  HaveBuilt(1, {4, 4, 4, 4, 4});
  EnterMap();
  EXPECT_TRUE(IsQuiet());
  EXPECT_TRUE(isHidden());
  EXPECT_TRUE(game->Shows("business2"));
  // The map has to be left and entered again, because the new progress is shown at the next visit.
  // Business 2 is reached while the menu is open, and that uncovers business3.
  game->In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud); });
  game->Play(5);
  HaveBuilt(2, {});
  EnterMap();
  EXPECT_TRUE(isHidden());
  // Taken before the tap, so the limit of six seconds includes the time the tap itself needs.
  double begun = game->TheLoop().Now();
  game->Tap("raycastBlockerCanvas");
  EXPECT_TRUE(game->Until([&] { return !isHidden(); }));
  EXPECT_LT(game->TheLoop().Now() - begun, 6);
  // The clouds may still be drifting off when the plot can first be seen. Four seconds later they
  // must be gone and the map released.
  game->Play(4);
  EXPECT_FALSE(game->Shows("PlotClouds(Clone)"));
  EXPECT_FALSE(game->In([] { return MapSceneController::Instance()->IsHeld(); }));
}

TEST_F(BigMoments, TheRoadGoesOnThroughTheLastBusinessOfACityIntoTheNext) {
  HaveBuilt(3, {4, 4, 4, 4, 3});
  EnterMap();
  TapInCity(*game, "business3");
  FinishBusiness();
  EXPECT_TRUE(game->Until([&] { return game->Shows("CityCompletionScreen"); }));
  EXPECT_EQ(game->Text("title"), "Shore");
  EXPECT_TRUE(game->Shows("PiggyEarning(Clone)")) << "it leaves only for the next city";
  // Back has no effect here: the screen can be left only towards the next city.
  game->Back();
  EXPECT_TRUE(game->Shows("CityCompletionScreen"));
  GoOnToTheNextCity();
  game->Tap("tapToContinueButton");
  // Business 4 is the first of the second city, so the tap below goes to "business1" again and
  // opens another building than it did in the first city.
  EXPECT_TRUE(game->Until([&] { return StateOf(4) == StructureState::OpenForConstruction; }));
  game->Tap("business1");
  EXPECT_TRUE(game->Until([&] { return game->Text("BussinessNameText") == "Library"; }));
}

TEST_F(BigMoments, TheHandPointsAtNothingThatHasLeftTheScreen) {
  ComeToTheEndOfTheFirstCity();
  game->Tap("building5/QuickBuild(Clone)/hammer");  // before the hand has come
  // Sixty frames of 1/30 second make two seconds. The target is asked for after each frame, since
  // a hand that points wrongly for a moment would slip through one long Play.
  for (int frames = 0; frames < 60; ++frames) {
    game->Play(1 / 30.);
    ASSERT_FALSE(game->In([] { return Guide::Instance()->Target(); })) << "its button has slid away";
  }
}

// From there on they are as free as before, until somebody damages their bank.
TEST_F(BigMoments, ANewcomerIsLedOutOfTheirFirstCity) {
  // Asks the server anew at each call, so it tells what has been saved and not what the phone
  // believes.
  auto level = [&] { return eFTUEState(game->Server().players.Find(id)->profile.ftueLevel); };
  ComeToTheEndOfTheFirstCity();
  // A detour into BtnBusiness and back. The guidance must still be there when the building is
  // finished.
  game->Tap("BtnBusiness");
  game->Back();
  FinishBusiness();
  ASSERT_TRUE(game->Until(
      [&] { return Guide::Instance()->Target() && Guide::Instance()->Target()->Name() == "nextButton"; }));
  game->Play(1);
  // A picture for people to look at. No expectation depends on it.
  game->Shot(testing::TempDir() + "first-city.png");
  GoOnToTheNextCity();
  EXPECT_EQ(level(), eFTUEState::BuiltFirstAreaComplete);
  // Whoever is never raided has something to keep as well.
  game->Tap("tapToContinueButton");
  EXPECT_TRUE(IsQuiet());
  game->Tap("btn_Home");
  EXPECT_TRUE(game->Until([&] { return game->Shows("FTUELoginWithFbPopUp(Clone)"); }));
  // The raid is made directly at the server, without a second game. It moves the level from
  // BuiltFirstAreaComplete on to BankRepairState.
  auto account = *game->Server().players.Find(id);
  ::City(game->Server(), account, ::City::Visitor::Raider).LetRaid({}, 100);
  EXPECT_EQ(level(), eFTUEState::BankRepairState);
}

TEST_F(BigMoments, TheMapEndsWithAllOfItStanding) {
  // Two ways of counting: last is the highest number over all cities, as HaveBuilt wants it, and
  // place is the position within the last city, as the name on the map wants it.
  auto [last, place] = game->In(
      [] { return std::pair(Map().maxBusinessSequence, Map().MapData().cities.back().businesses.size()); });
  HaveBuilt(last, {4, 4, 4, 4, 3});
  EnterMap();
  game->Tap("tapToContinueButton");
  TapInCity(*game, "business" + std::to_string(place));
  FinishBusiness();
  // There is no next city, but the road is the same: through the book and back to the map.
  GoOnToTheNextCity();
  EXPECT_TRUE(game->Until([&] { return IsIn(EScene::Map) && game->Shows("MapUIScreen"); }));
  // Time enough for an introduction to show up, if one were wrongly begun.
  game->Play(8);
  EXPECT_TRUE(IsQuiet());
  EXPECT_EQ(StateOf(last), StructureState::Finished);
  EXPECT_FALSE(game->Shows("CityIntroductionScreen"));
}

TEST_F(BigMoments, TheBookShowsHowFarThePlayerHasCome) {
  using enum CITY_STATUS;
  // Business 8 lies in the third city, hence two cities COMPLETE, the third OPEN and the rest LOCK
  // in the list below.
  HaveBuilt(8, {});
  // A newer map may have more cities than there are pictures.
  game->In([] {
    // A copy, so the running game keeps its own map. The changed one is stored on the device and
    // takes effect with CloseAndStart. Its extra city repeats the last one under the next sequence
    // and another slug, and the book must still list six.
    auto newer = Map().MapData();
    newer.version += 1;
    newer.cities.push_back(newer.cities.back());
    newer.cities.back().sequence += 1;
    newer.cities.back().slug = "moon";
    Of<Device>().Protected().Set("MapData", ToJson(newer));
  });
  CloseAndStart();
  OpenBook();
  EXPECT_EQ(game->In([&] { return InTheBook(); }), (std::vector{COMPLETE, COMPLETE, OPEN, LOCK, LOCK, LOCK}));
  EXPECT_TRUE(game->Shows("trPointer"));
  // The second Back arrives while the book is on its way out. It must not do anything to the map
  // beneath.
  game->Back();
  game->Back();  // the book is closing already
  EXPECT_TRUE(IsQuiet());
  EXPECT_TRUE(game->Shows("btn_Build"));
}

TEST_F(BigMoments, AFinishedCityCanBeLookedAtAndHasWritten) {
  HaveBuilt(8, {});
  OpenBook();
  game->Tap("buttonArea");
  EXPECT_TRUE(game->Until([&] { return game->Shows("cgCityName"); }));
  EXPECT_EQ(game->Text("cityName"), "Shore");
  game->Back();
  EXPECT_TRUE(game->Until([&] { return !game->Shows("cgCityName"); }));
  game->Drag("ScrollView", {0, -900});
  // Going back during the flight has to call the letter off, or it would open by itself two
  // seconds later. Tapped again, it opens as usual.
  game->Tap("letter");
  game->Back();  // while it still flies
  game->Play(2);
  EXPECT_FALSE(game->Shows("TextYourTruly"));
  game->Tap("letter");
  EXPECT_TRUE(game->Until([&] { return game->Text("TextYourTruly") == "The people of the shore"; }));
  EXPECT_EQ(game->Text("TextRewardCount"), "x10");
  // This closes the letter but not the book, which needs a Back of its own.
  game->Tap("HelpButton");
  EXPECT_TRUE(game->Shows("BookMapScreen"));
  game->Tap("BackButton");
  EXPECT_TRUE(IsQuiet());
}

// The player has the chest of a finished city since its last building, and sees it come at the end of the
// road.
TEST_F(BigMoments, AFinishedCitysChestOpensInTheBook) {
  HaveBuilt(6, {4, 4, 4, 4, 3});
  EnterMap();
  game->Tap("tapToContinueButton");
  game->Tap("btn_Build");
  FinishBusiness();
  EXPECT_TRUE(game->Until([&] { return game->Shows("CityCompletionScreen"); }));
  // The server has booked the chest already, while the counters still hold its coins and gems
  // back. After the road to the next city both must be equal, whether or not the player watched
  // the chest open.
  Money had = MoneyShown(*game), has = MoneyAt(game->Server(), id);
  EXPECT_GT(has.coins, had.coins);
  EXPECT_GT(has.gems, had.gems);
  GoOnToTheNextCity();  // at once: nobody loses it by being quick
  EXPECT_EQ(MoneyShown(*game), has);
}

// Who is taken home before they have seen it may go on building from there.
TEST_F(BigMoments, AFinishedCitysChestWaitsWhileThePlayerBuildsInTheNextOne) {
  HaveBuilt(6, {4, 4, 4, 4, 3});
  EnterMap();
  game->Tap("tapToContinueButton");
  game->Tap("btn_Build");
  game->Tap("building5/QuickBuild(Clone)/hammer");
  game->Tap("building5/QuickBuild(Clone)/info");
  game->Tap("BtnTapToStart");
  // Leaves after the last level is built but before CityCompletionScreen has come. At home the
  // counters show the whole sum at once, though the chest hasn't been opened.
  game->In([] { SceneTransition::Instance()->GoToMenu(); });
  EXPECT_TRUE(game->Until([&] { return game->Shows("MainMenuScreen"); }));
  EXPECT_EQ(MoneyShown(*game), MoneyAt(game->Server(), id)) << "they may need it there";
  // Goes to the next business without passing the map, so the finished city is still waiting to be
  // celebrated when BtnHome leads back there.
  game->In([] { MapDownloadController::Instance()->LoadBusinessScene(); });
  game->Tap("building1/QuickBuild(Clone)/hammer");
  game->Tap("building1/QuickBuild(Clone)/info");
  game->Play(8);
  game->Back();
  game->Tap("BtnHome");
  EXPECT_TRUE(game->Until([&] { return game->Shows("CityCompletionScreen"); }));
  game->Tap("nextButton");
  EXPECT_TRUE(game->Until([&] { return game->Shows("ChestReveal(Clone)"); }));
  OpenChestsUntil([&] { return !game->Shows("ChestReveal(Clone)"); });
  // The sum was shown at home already, so opening the chest must not add it a second time.
  EXPECT_EQ(MoneyShown(*game), MoneyAt(game->Server(), id));
}

TEST_F(BigMoments, AFinishedCitysChestOpensAlsoForWhoeverHasClosedTheGameBefore) {
  HaveBuilt(6, {4, 4, 4, 4, 3});
  EnterMap();
  game->Tap("tapToContinueButton");
  game->Tap("btn_Build");
  game->Tap("building5/QuickBuild(Clone)/hammer");
  game->Tap("building5/QuickBuild(Clone)/info");
  game->Tap("BtnTapToStart");
  // Closes the game before the completion was seen. The next visit to the map brings it up again,
  // with its chest.
  CloseAndStart();
  EnterMap();
  game->Tap("nextButton");
  EXPECT_TRUE(game->Until([&] { return game->Shows("ChestReveal(Clone)"); }));
  OpenChestsUntil([&] { return !game->Shows("ChestReveal(Clone)"); });
  EXPECT_EQ(MoneyShown(*game), MoneyAt(game->Server(), id));
}

TEST_F(BigMoments, AMomentThatThePlayerIsTakenAwayFromBeginsAnew) {
  HaveBuilt(1, {});
  // The moment is left 0.5, 2.5 and 3 seconds after it took hold of the map, so at different
  // stages. Each time the plot must be Unbuilt again, and only the undisturbed visit at the end
  // opens it.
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
  // Each restart below cuts in one stage later: the reveal of business 3, the completion of the
  // city, the introduction of the next one, the clearing of plot 4. The visit after it must take
  // up the stage that was cut short, and the last visit must find nothing left.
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
  // The introduction has to be noted as seen before the game closes again, otherwise the next
  // visit would begin with it and not with the plot.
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

// Closing the popup is what counts: who closes the game over it sees it again.
TEST(CityMoments, ANeighbourGreetsNewcomersOnce) {
  Installation phone;
  // The popup has to come between half a second and two seconds after the scene is uncovered.
  auto comesToTheCity = [&](Driver& game, bool isGreeted) {
    game.Tap("btnBrassmoor");
    EXPECT_TRUE(game.Until([] { return IsIn(EScene::Map) && !SceneTransition::Instance()->IsCovering(); }));
    game.Play(0.5);
    EXPECT_FALSE(game.Shows("IntroduceCity(Clone)")) << "first they see their city";
    game.Play(1.5);
    EXPECT_EQ(game.Shows("IntroduceCity(Clone)"), isGreeted);
  };
  // The first round closes the game over the open popup, as the Driver ends with the round. The
  // second sees it again and answers it with Back. The third game, after the loop, must not show
  // it. NewPlayer runs once, since the data is kept.
  for (bool answers : {false, true}) {
    Driver game({.data = phone.data, .firstLevel = int(eFTUEState::BuildBankState)});
    if (!answers) NewPlayer(game);
    comesToTheCity(game, true);
    if (answers) game.Back();
    game.Play(1);  // till the plot is being cleared
  }
  Driver game({.data = phone.data});
  comesToTheCity(game, false);
}

TEST(CityMoments, NobodyClearsAwayABankThatTheyHave) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.Play(3);
  // Only the request for the bank fails, so the map itself still opens.
  far.middleman.only = MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API;
  far.middleman.harm = Middleman::Harm::Fails;
  // Empty means not known, which is different from having no bank. As long as it is unknown, no
  // plot may be cleared for one.
  game.In([] { OfPlayer<PlayersCity>().bankData = {}; });  // as after a login
  game.Tap("btnBrassmoor");
  EXPECT_TRUE(game.Until([] { return IsIn(EScene::Map) && !SceneTransition::Instance()->IsCovering(); }));
  game.Play(1);
  EXPECT_FALSE(game.In([] { return MapSceneController::Instance()->IsHeld(); })) << "perhaps there is one";
  far.middleman.harm = Middleman::Harm::None;
  // Once the request gets through, the moment begins without the map being entered again.
  EXPECT_TRUE(game.Until([] { return MapSceneController::Instance()->IsHeld(); }));
}

}  // namespace
