/*
 * Follows the hand that points new players to the next thing to tap, and asks what it allows, when
 * it withdraws and where it goes on. Most tests set the first level of the lessons and then read
 * the guide's target, which is null while it points at nothing. The target is looked up inside the
 * game on every try, because screens, popups and answers from the server change it.
 */
#include "tutorial/Guide.h"

#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/PreferenceKeys.h"
#include "app/eFTUEState.h"
#include "chests/ChestRequests.h"
#include "engine/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Painter.h"
#include "match/setup/MatchOrder.h"
#include "server/Chests.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

TEST(Guide, LetsNothingElseBeTappedButWhatOpensOverIt) {
  Driver game({.firstLevel = int(eFTUEState::BuildBankState)});
  NewPlayer(game);
  auto target = [&] { return game.In([] { return Guide::Instance()->Target(); }); };
  ASSERT_TRUE(game.Until([&] { return bool(target()); }));
  // Whatever can be tapped must lie within the target's own part of the tree, so everything else
  // on the screen is locked.
  for (auto& object : game.Tappable()) EXPECT_TRUE(object->IsBelow(*target())) << object->Path();
  game.Back();
  EXPECT_TRUE(game.Shows("MainMenuScreen"));
  // A popup that opens over the lesson takes the target away, and closing it must bring the target
  // back. Otherwise the player would be stuck with one of the two.
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::THANK_YOU); });
  game.Play(1);
  EXPECT_FALSE(target());
  game.Back();
  EXPECT_TRUE(game.Until([&] { return bool(target()); }));
  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::IntroduceNewChanges); });
  game.Play(1);
  EXPECT_FALSE(target()) << "the news have a hand of their own";
}

TEST(Guide, HoldsNobodyWhileTheServersAreBeingWorkedOn) {
  Driver game({.firstLevel = int(eFTUEState::BuildBankState)});
  // Switched before the player arrives, so that the lesson is never begun. A button outside it
  // must then work.
  game.Server().configuration.Switch(POPUPORDER::UnderMaintenance, true);
  NewPlayer(game);
  game.Play(5);
  game.Tap("btnComputer");
  EXPECT_TRUE(game.Until([&] { return game.Shows("VsComputerScreen"); }));
}

TEST(Guide, ShowsWhereMatchesBeginToWhoeverComesBehindTheLessonsAndLocksNothing) {
  Driver game;
  NewPlayer(game);
  auto pointsThere = [&] {
    return game.In(
        [] { return Guide::Instance()->Target() && Guide::Instance()->Target()->Name() == "btnOnline2P"; });
  };
  game.Play(3);
  EXPECT_FALSE(pointsThere()) << "they know it";
  // Without this mark the player counts as one who has never opened the lobby, though all lessons
  // are behind them.
  game.In([] { Of<Device>().Protected().Delete(MyGamePrefs::OnlineLobbyClicked); });
  EXPECT_TRUE(game.Until(pointsThere));
  game.Play(0.5);
  game.Shot(testing::TempDir() + "guide-matches.png");
  game.Tap("friends");
  EXPECT_TRUE(game.Until([&] { return game.Shows("FriendsScreen") && !pointsThere(); }));
  game.Back();
  ASSERT_TRUE(game.Until(pointsThere));
  game.Tap("btnOnline2P");
  game.Until([&] { return game.Shows("OnlineMultiplayerLobbyScreen"); });
  game.Back();
  game.Play(4);
  EXPECT_TRUE(game.Shows("MainMenuScreen"));
  // Tapping the button itself settles the matter, unlike the visit to the friends before, after
  // which the hand came back.
  EXPECT_FALSE(pointsThere());
}

TEST(Guide, StillPointsForWhoeverHasJustMissedTheButton) {
  Driver game({.firstLevel = int(eFTUEState::BuildBankState)});
  NewPlayer(game);
  auto target = [&] { return game.In([] { return Guide::Instance()->Target(); }); };
  ASSERT_TRUE(game.Until([&] { return bool(target()); }));
  game.Tap(*target());
  game.Tap("IntroduceCity(Clone)/panel/okButton");  // a neighbour greets them
  while (game.Until([&] { return bool(target()); }) && target()->Name() != "buildBtn") game.Tap(*target());
  game.Play(1);
  game.In([&] {
    Rect reach = Of<Painter>().Reach(*target());
    // Lies 8 beyond the right edge at half height: a reach that begins at 100 and is 200 wide is
    // missed at 308. Pressing there directly avoids Tap, which would hit the button.
    Vec2 beside{reach.x + reach.w + 8, reach.Center().y};
    Of<Input>().Press(0, beside);
    Of<Input>().Release(0, beside);
  });
  game.Play(1);
  EXPECT_TRUE(target());
}

TEST(Guide, GoesOnInTheCityAlsoForWhoeverComesThereFromAResult) {
  Driver game({.firstLevel = int(eFTUEState::RaidFTUEState)});
  NewPlayer(game);
  game.In([] { MatchOrder::From("online,2,quick")->Begin(); });
  ASSERT_TRUE(
      PlayUntil(game, [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen"; }));
  game.Play(4);
  // Popups over the result would cover the button to the city.
  game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  game.Tap("btnBuild");
  EXPECT_TRUE(game.Until(
      [] { return Guide::Instance()->Target() && Guide::Instance()->Target()->Name() == "ship"; }));
}

TEST(FirstChest, IsUnlockedAndOpenedByTheHand) {
  Driver game;
  PlayerAccount player = *game.Server().players.Find(NewPlayer(game));
  player.profile.gachaFTUECompletionState = "false";
  LobbiesModelData lobby;
  lobby.lobbyId = 1;
  lobby.betCoins = 500;
  Chests(game.Server(), player).Win(lobby, 0);
  game.Server().players.Save(player);
  // Both are needed: the profile carries the mark that the first chest is still to come, and the
  // slots carry the chest itself.
  auto news = [&] {
    game.In([] {
      LoginManager::Instance()->GetUserProfile();
      ChestRequests::Instance()->FetchSlotData();
    });
  };
  auto pointsAt = [&](const char* name) {
    return game.Until(
        [&] { return Guide::Instance()->Target() && Guide::Instance()->Target()->Name() == name; });
  };
  news();
  for (const char* name : {"ChestElement", "HatchButton"}) {
    ASSERT_TRUE(pointsAt(name));
    game.Play(1);
    game.Shot(testing::TempDir() + "guide-" + name + ".png");
    game.Tap(*game.In([] { return Guide::Instance()->Target(); }));
  }
  // Measured on the game's own loop, so the speed of the machine that runs the test doesn't count.
  // The popup has to close within 0.2 seconds.
  double asked = game.TheLoop().Now();
  game.Tap("closeBtn");
  EXPECT_LT(game.TheLoop().Now(), asked + 0.2) << "whether the server has answered or not";
  game.Play(5);
  EXPECT_FALSE(game.In([] { return Guide::Instance()->Target(); })) << "it hatches";
  // The hand comes back to the same element when the hatching is done, and this tap opens the
  // chest instead of starting it.
  ASSERT_TRUE(pointsAt("ChestElement"));
  game.Tap(*game.In([] { return Guide::Instance()->Target(); }));
  EXPECT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
}

}  // namespace
