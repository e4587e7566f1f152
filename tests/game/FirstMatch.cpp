/*
 * Leads a newcomer through the first match with a Driver started at firstLevel 0, and checks what
 * the match leads to. Each test owns its Driver, so no player or server state passes from one to
 * the next. NewPlayer or PassTheStory has to run first, since the taps after it need the screens
 * it reaches.
 */
#include "account/LoginManager.h"
#include "app/FtueFSM.h"
#include "tests/driver/Hand.h"
#include "tests/driver/NewPlayer.h"

TEST(FirstMatch, ANewcomerLearnsToPlayAndTakesTheFirstBricksHome) {
  Driver game({.firstLevel = 0});
  NewPlayer(game);
  ASSERT_TRUE(game.Until([&] { return game.Shows("ShowLudoRulesBtn"); }));
  game.Play(1);
  game.Shot(testing::TempDir() + "first-question.png");
  PlayFirstMatch(game, [&](auto next) { game.Shot(testing::TempDir() + "first-" + next + ".png"); });
  game.Shot(testing::TempDir() + "first-bricks.png");
  game.Tap("collectRewardBtn");
  ASSERT_TRUE(game.Until([] { return !FtueFSM::IsCurrentState(eFTUEState::TwoPlayerFTUEState); }));
  game.Play(4);
  game.Shot(testing::TempDir() + "first-after.png");
}

TEST(FirstMatch, TapsOnOtherTokensMoveNothing) {
  Driver game({.firstLevel = 0});
  NewPlayer(game);
  PlayFirstMatch(game, [&](auto) {
    // Runs at each step that PlayFirstMatch reports, so the wrong tokens are tried all through the
    // match and not just at its start.
    for (auto& one : game.Tappable())
      if (one->Name().starts_with("other-")) game.Tap(*one);
  });
  EXPECT_EQ(game.Text("freerewardValue"), "14");
}

TEST(FirstMatch, ItsBricksWaitForWhoPlaysWithoutAConnectionMeanwhile) {
  Driver game({.firstLevel = 0});
  PassTheStory(game);
  game.Tap("DontShowLudobtn");
  game.StopServer();
  game.Play(20);
  game.Tap("collectRewardBtn");
  game.Tap("Btn_Menu");
  game.Tap("btnComputer");
  EXPECT_TRUE(game.Until([&] { return game.Shows("VsComputerScreen"); }));
  game.Tap("btnPlay");
  game.Tap("btnExit");
  game.Tap("btnLeave");
  game.StartServer();
  game.Until([&] { return game.Shows("collectRewardBtn"); });
  // A moment for the button to settle after it has appeared, before it is tapped a second time.
  game.Play(1);
  game.Tap("collectRewardBtn");
  EXPECT_TRUE(game.Until([&] { return MoneyShown(game).bricks > 0; }));
}

TEST(FirstMatch, DoesntLieOverTheWayInForWhoLeavesTheAccount) {
  Driver game({.firstLevel = 0});
  NewPlayer(game);
  game.Tap("ShowLudoRulesBtn");
  game.In([] { LoginManager::Instance()->MultiLoginCheckResponse(""); });  // it is used on another phone
  game.Tap("Btn_Cancel");
  PlayAsGuest(game);
  game.Tap("DontShowLudobtn");
}
