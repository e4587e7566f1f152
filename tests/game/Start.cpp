/*
 * Brings the game up to its splash screen, menu or story and checks loading, changes of scene, the
 * stacking of popups and screens, and the back key. Each test has a Driver of its own. Those that
 * use SceneTransition or ScreenFlow first wait until the app is loaded or, when opened at the
 * menu, until the main menu shows. The last test opens no screen of the game but makes a copy of
 * each template.
 */
#include <gtest/gtest.h>

#include "app/GameConfig.h"
#include "app/SceneTransition.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "start/AppManager.h"
#include "tests/driver/Driver.h"

namespace {

TEST(Start, TheAppLoadsWithoutAnyServer) {
  Driver game({.server = false});
  EXPECT_TRUE(game.Until([] { return AppManager::Instance()->isAppLoaded; }));
  EXPECT_TRUE(game.Shows("SplashScreen"));
  // With no server to ask, a version here means that the configuration came from the phone itself.
  EXPECT_FALSE(game.In([] { return TheConfig().conf_ver.empty(); }));
}

TEST(Start, CloudsCoverTheChangeOfScene) {
  Driver game;
  game.Until([] { return AppManager::Instance()->isAppLoaded; });
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud); });
  // State 1 is reached while the old scene still shows, and 0 again once the clouds are through,
  // so the two waits enclose the whole change.
  game.Until([] { return SceneTransition::Instance()->CloudAnimState == 1; });
  EXPECT_TRUE(game.Shows("SplashScreen")) << "the old scene stays until they have closed";
  game.In([] {
    // At gives what a tap at this point would meet, which has to be the clouds' own cover and not
    // the splash screen below.
    Visual* tapped = Of<Painter>().At({540, 900});
    EXPECT_TRUE(tapped && tapped->Object().Is("taps")) << "no tap goes through them";
  });
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  EXPECT_TRUE(game.Until([] { return SceneTransition::Instance()->CloudAnimState == 0; }));
  EXPECT_TRUE(game.In([] { return bool(ToastManager::Instance()); })) << "services live on";
}

TEST(Start, AWallpaperGoesWhenTheSceneChangesAgainBehindIt) {
  Driver game;
  game.Until([] { return AppManager::Instance()->isAppLoaded; });
  auto change = [&](EScene scene, SceneTransitionType type) {
    game.In([&] { SceneTransition::Instance()->ChangeScene(scene, type); });
    // Half a second leaves the wallpaper up when the next change begins. That change is of another
    // type, yet it has to clear the wallpaper away.
    game.Play(0.5);
  };
  change(EScene::Raid, SceneTransitionType::Wallpaper);
  EXPECT_TRUE(game.Shows("raidWallpaper"));
  change(EScene::Menu, SceneTransitionType::None);
  EXPECT_FALSE(game.Shows("raidWallpaper"));
}

TEST(Start, TwoChangesOfSceneAtOnceLeaveAGameThatHearsTaps) {
  Driver game;
  game.Until([] { return AppManager::Instance()->isAppLoaded; });
  // Both changes are asked for within one In, so no frame runs between them. If the first left its
  // block on touches behind, the game would stay deaf.
  game.In([] {
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
    SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
  });
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.Play(2);
  EXPECT_FALSE(game.In([] { return Of<Input>().IsTouchBlocked(); }));
}

TEST(Start, PopupsStackAndTheBackKeyClosesTheTopOne) {
  Driver game;
  game.Until([] { return AppManager::Instance()->isAppLoaded; });
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET); });
  game.Play(1);
  game.Back();
  EXPECT_TRUE(game.Shows("NoInternetPopup(Clone)")) << "it must stay";
  EXPECT_TRUE(game.Shows("messageToast"));
}

TEST(Start, APopupAlsoClosesForWhoIsInAHurry) {
  Driver game({.open = "Menu"});
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::THANK_YOU); });
  game.Play(1);
  for (int tap = 0; tap < 3; ++tap) {
    game.Back();
    // Much shorter than the wait before, so the next Back can arrive while the popup is still
    // closing.
    game.Play(0.1);
  }
  EXPECT_FALSE(game.In([] { return ScreenFlow::Instance()->IsPopActive(); }));
}

TEST(Start, TheBackKeyTurnsThePagesOfTheStoryBack) {
  Driver game;
  game.Tap("confirmBtn");
  auto isAt = [&](size_t page) {
    // Waits for the page instead of looking once, since a turn takes time.
    return game.Until([&] { return game.Find("pages")->Child(page)->IsShown(); });
  };
  // Two taps lead from page 0 to page 2, and the loop below goes back over 1 to 0.
  for (int page = 0; page < 2; ++page) game.Tap("checkPoin1Btn");
  ASSERT_TRUE(isAt(2));
  for (size_t page : {1, 0}) {
    game.Back();
    EXPECT_TRUE(isAt(page));
  }
}

TEST(Start, TheWayBackThroughTheScreensEnds) {
  Driver game({.open = "Menu"});
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.In([] {
    auto flow = ScreenFlow::Instance();
    for (auto screen : {EMenuScreens::LOGIN, EMenuScreens::AUTOLOGOUT, EMenuScreens::LOGIN})
      flow->ShowScreen(screen);
    EXPECT_EQ(flow->PrevActiveScreen(), "AutoLogOutScreenNew");
    // LOGIN is shown twice with AUTOLOGOUT between, which could send the player round in a ring.
    // One step back therefore ends at the main menu, although AutoLogOutScreenNew was just named
    // as the previous screen.
    flow->ShowPrevScreen();
    EXPECT_EQ(flow->CurrentActiveScreen(), "MainMenuScreen");
  });
}

TEST(Start, APageTakesThePlaceOfADialogAndOfWhatLiesUnderIt) {
  Driver game({.open = "Menu"});
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  auto show = [&](EMenuScreens screen) {
    game.In([&] { ScreenFlow::Instance()->ShowScreen(screen); });
    game.Play(1);
  };
  show(EMenuScreens::FRIENDS);
  // A dialog leaves the page under it visible, while the page shown next hides both. Going back
  // once must restore the two together.
  show(EMenuScreens::REMOVEPLAYERPOP);
  EXPECT_TRUE(game.Shows("FriendsScreen"));
  show(EMenuScreens::AUTOLOGOUT);
  EXPECT_FALSE(game.Shows("FriendsScreen")) << "nobody would see how to sign in again";
  game.In([] { ScreenFlow::Instance()->ShowPrevScreen(); });
  EXPECT_TRUE(game.Shows("RemovePlayerPopUp"));
  EXPECT_TRUE(game.Shows("FriendsScreen"));
}

// Whatever a template asks for is there: fields, pictures, styles, components.
TEST(Templates, EachOpensWithoutAProblem) {
  Driver game({.open = "Gallery"});
  game.In([] {
    auto& templates = Of<Templates>();
    for (auto& name : templates.Names()) {
      // Copy can return null, hence the test, and each copy is destroyed at once so that they
      // don't pile up in the scene.
      if (SceneObject* made = templates.Copy(name, Of<Stage>().Scene())) made->DestroyNow();
    }
    // Problems are gathered while copying and told at the end, so one run names them all.
    for (auto& problem : templates.problems) ADD_FAILURE() << problem;
  });
}

}  // namespace
