/*
 * Checks what the player sees while the game is busy: the slider at the start, the covers that
 * wait for an answer, and the change between scenes. Those tests run a whole game and let time
 * pass with Play or Until, because the fault they look for is a cover that stays too long or goes
 * too early. The rest try single parts, such as views, tabs and the shape of the screen. Views and
 * tabs are built by hand in an otherwise unused scene and checked within one call into the game.
 */
#include <gtest/gtest.h>

#include "app/GameUIHandler.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/TabGroup.h"
#include "app/spare/ResponsiveController.h"
#include "app/spare/ViewManager.h"
#include "engine/GameAssets.h"
#include "match/setup/WayBack.h"
#include "net/InternetReachability.h"
#include "tests/driver/NewPlayer.h"

TEST(Loading, IsSaidFromTheStartUntilThePlayerIsIn) {
  Installation home;
  {
    // Leaves a known player in the installation. The block closes this game before the next one
    // opens the same data.
    Driver first({.data = home.data});
    NewPlayer(first);
  }
  Driver game({.data = home.data});
  EXPECT_TRUE(game.Until([&] { return game.Shows("sliderLoading"); }));
  auto isIn = [&] { return game.In([] { return IsIn(EScene::Menu); }); };
  // Stops at whichever comes first, the menu or the loss of the slider. If the slider goes first,
  // the check below fails.
  EXPECT_TRUE(game.Until([&] { return isIn() || !game.Shows("sliderLoading"); }));
  EXPECT_TRUE(isIn());
}

TEST(Loading, CountsUpThenOffersToTryAgainOrGoBack) {
  Driver game({.match = "pass,2"});
  ASSERT_TRUE(game.Until([&] { return game.Shows("LudoScreen"); }));
  int first = 0, second = 0;
  auto loader = game.In([] { return GameUIHandler::Instance(); });
  // The second request takes the place of the first, with its own time and its own callback.
  game.In([&] {
    loader->ShowLoading(10, [&] { ++first; });
    loader->ShowLoading(4, [&] { ++second; });
  });
  game.Play(2.5);
  // Half fits two whole seconds of the second request's 4. With the first request's 10 it would be
  // 25 at most.
  EXPECT_EQ(game.Text("textPercentage"), "50");
  EXPECT_FALSE(loader->IsRetryOn());
  game.Tap("btnRetry");  // waits for it
  // Trying again calls only the callback of the latest request.
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
  game.Tap("btnBack");
  EXPECT_FALSE(loader->IsShowingLoader());
  EXPECT_FALSE(loader->isLoadOn) << "the screens beneath would ignore their back buttons for ever";

  game.In([&] {
    loader->ShowSimpleLoading("a test");
    // Two waits run at once and the longer one counts: the cover is still there after 2 seconds,
    // although the first wait is over, and gone after 3.5.
    loader->HideSimpleLoaderWait(1);
    loader->HideSimpleLoaderWait(3);
  });
  auto opacity = [&] { return game.In([&] { return loader->loadingPanel->Get<Fader>()->Opacity(); }); };
  game.Play(0.3);
  EXPECT_EQ(opacity(), 0) << "a short question doesn't darken the screen";
  game.Play(1.7);
  EXPECT_EQ(opacity(), 1);
  EXPECT_TRUE(loader->IsShowingLoader());
  game.Play(1.5);
  EXPECT_FALSE(loader->IsShowingLoader());
}

// Whoever asked goes with the scene, and the cover would stay for ever.
TEST(Loading, ACoverEndsWithTheSceneThatAskedForIt) {
  Driver game;
  NewPlayer(game);
  ASSERT_TRUE(game.Until([] { return InternetReachability::Instance()->IsOnline(); }));
  // The click and the check share one call, so the cover is seen before an answer could remove it.
  game.In([&] {
    game.Find("btnPrivate")->Get<Button>()->Click();
    EXPECT_TRUE(GameUIHandler::Instance()->IsShowingLoader());
  });
  game.StopServer();  // before it has answered
  game.Back();
  EXPECT_FALSE(game.Shows("QuitScreen")) << "nothing else can be done now";
  // The menu is opened anew, and with the old scene goes the one who would have taken the cover
  // away.
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None); });
  game.Play(10);
  EXPECT_FALSE(game.In([] { return GameUIHandler::Instance()->IsShowingLoader(); }));
}

TEST(Loading, ATableThatNeverAnswersLetsThePlayerGo) {
  Driver game;
  NewPlayer(game);
  game.StopServer();
  game.In([] { WayBack::Go(); });
  // The menu is still shown right after the call. Without waiting for it to go, the next line
  // would be true at once.
  ASSERT_TRUE(game.Until([&] { return !game.Shows("MainMenuScreen"); }));
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
}

TEST(Screens, KnowTheirShape) {
  // The longer side is divided by the shorter one, and the result falls to the next lower shape,
  // not to the nearest. 2400 by 1080 is 2.22 and counts as 18x9; 1920 by 1200 is 1.6 and counts as
  // 4x3. Turning the screen changes nothing, and a size of zero gives 16x9.
  const std::pair<Vec2, ScreenRatio> cases[] = {
      {{1080, 2520}, ScreenRatio::Ratio21x9}, {{1080, 2400}, ScreenRatio::Ratio18x9},
      {{2400, 1080}, ScreenRatio::Ratio18x9}, {{1080, 1920}, ScreenRatio::Ratio16x9},
      {{1200, 1920}, ScreenRatio::Ratio4x3},  {{1000, 1000}, ScreenRatio::Ratio1x1},
      {{0, 0}, ScreenRatio::Ratio16x9},
  };
  for (auto& [size, ratio] : cases)
    EXPECT_EQ(ResponsiveController::RatioOf(size), ratio) << size.x << "x" << size.y;
}

// Answers that came while it opened all arrive before its first frame.
TEST(Screens, OneThatIsShownWhileTheMenuOpensLeadsBackHome) {
  Driver game;
  NewPlayer(game);
  // Asks for the instance each time, so no pointer is kept across the change of scene.
  auto flow = [] { return ScreenFlow::Instance(); };
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None); });
  // The gap in which the new scene has no screen yet; what is shown now comes before the menu
  // itself.
  ASSERT_TRUE(game.Until([&] { return !flow()->CurrScreen(); }));
  game.In([&] { flow()->ShowScreen(EMenuScreens::PRIVATE_MODE); });
  game.Play(1);
  EXPECT_TRUE(game.Shows("PrivateMultiplayerLobbyScreen"));
  game.Back();
  game.Play(1);
  EXPECT_FALSE(game.Shows("PrivateMultiplayerLobbyScreen"));
  // The menu has to lie beneath the early screen although it was never shown before it.
  EXPECT_EQ(game.In([&] { return flow()->CurrentActiveScreen(); }), "MainMenuScreen");
}

namespace {
// Counts how often it was prepared, which should be once however often it is shown.
struct Panel : View {
  void Initialize() override { ++prepared; }
  int prepared = 0;
};
}  // namespace

TEST(Views, RememberWhatTheyReplaced) {
  Driver game({.open = "Night"});
  game.In([] {
    SceneObject& top = Of<Stage>().Scene();
    auto& manager = top.Add<ViewManager>();
    Panel* panels[3];
    for (auto& panel : panels)
      manager._Views.push_back(panel = &SceneObject::Make(top, "panel")->Add<Panel>());
    manager.m_StartingView = panels[0];
    manager.Init();
    // The last panel isn't the starting one, so this shows that Init prepares them all and not
    // just the first.
    EXPECT_EQ(panels[2]->prepared, 1);
    EXPECT_EQ(manager.GetEnabledView(), nullptr);
    manager.Show(*panels[1]);
    EXPECT_FALSE(panels[0]->Visible());
    // Called this way, the old view stays visible under the new one, whereas the plain call above
    // hid panels[0].
    manager.Show(*panels[2], true, false);
    EXPECT_TRUE(panels[1]->Visible()) << "beneath it";
    EXPECT_EQ(manager.GetEnabledView(), panels[1]);
    EXPECT_EQ(manager.GetEnabledViewNew(), panels[2]);
    manager.ShowLast();
    // The way back leads to panels[0], the view that was hidden, and not to panels[1], which only
    // lay beneath.
    EXPECT_EQ(manager.currentView, panels[0]);
  });
}

TEST(Tabs, ShowTheirPageAlone) {
  Driver game({.open = "Night"});
  game.In([] {
    SceneObject &top = Of<Stage>().Scene(), &tabs = *SceneObject::Make(top, "tabs"),
                &pages = *SceneObject::Make(top, "pages");
    auto& group = top.Add<TabGroup>();
    for (int i = 0; i < 3; ++i) {
      group.tabButtons.push_back(SceneObject::Make(tabs, "tab"));
      SceneObject::Make(*group.tabButtons.back(), "TxtName")->Add<Text>();
      group.tabPages.push_back(SceneObject::Make(pages, "page"));
    }
    // Covers a jump to the last tab, a change back and a second choice of the tab that is already
    // open.
    for (int shown : {2, 0, 0}) {
      group.SetTab(shown);
      // A number beyond the three tabs has to leave both the page and the selected button as they
      // were.
      group.SetTab(7);  // there is none
      for (int i = 0; i < 3; ++i) EXPECT_EQ(group.tabPages[size_t(i)]->IsShown(), i == shown);
      EXPECT_EQ(group.SelectedTab(), group.tabButtons[size_t(shown)].get());
    }
  });
}

TEST(Assets, TheGameFindsItsServersStore) {
  Driver game;
  game.Play(1);
  // Any word will do that the callback doesn't give back; the wait ends once it has been replaced.
  std::string answer = "none";
  game.In(
      [&] { Of<GameAssets>().CheckCatalogues([&](const std::string& problem, auto) { answer = problem; }); });
  EXPECT_TRUE(game.Until([&] { return answer != "none"; }));
  EXPECT_EQ(answer, "");
}
