/*
 * Plays the guided practice match by tapping whatever the hand points at, and checks that its
 * bricks are given exactly once: after a rematch, a lost answer, a time without a server or a
 * start without an account. Begin opens the match directly, TapNext does one step and
 * FollowTheHand goes on to the result. The tests compare what the server has booked with what the
 * phone shows, because the two can differ for a while. Two more tests leave the match or take back
 * a choice halfway.
 */
#include "app/FtueFSM.h"
#include "app/Scenes.h"
#include "engine/ui/Scroll.h"
#include "match/states/FtueScreenFlow.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/Hand.h"
#include "tests/driver/NewPlayer.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/FtueController.h"

namespace {

constexpr int kBricks = 7;

// Reads the account on the server, so it tells what is really booked and not what the phone
// displays.
int BricksOf(GameServer& server, const std::string& player) {
  return int(MoneyAt(server, player).bricks);
}

void Begin(Driver& game) {
  game.In([] { FtueController::Begin(); });
  game.Until([] { return FtueScreenFlow::Instance()->Target() != nullptr; });
}

// Waits for a target before it taps, so it can be called again straight away. The pause afterwards
// lets the match react before the next call asks for a target.
void TapNext(Driver& game) {
  game.Until([] { return FtueScreenFlow::Instance()->Target() != nullptr; });
  game.Play(0.5);
  game.Tap(*game.In([] { return FtueScreenFlow::Instance()->Target(); }));
  game.Play(0.2);
}

// Taps what the hand points at, until there is a result.
void FollowTheHand(Driver& game) {
  // Twenty taps are the limit, so a match that gets stuck fails and doesn't run forever. The wait
  // ends with a target or with the result, hence the second look before tapping.
  for (int taps = 0; !game.Shows("FtueResultScreen"); ++taps) {
    ASSERT_LT(taps, 20);
    ASSERT_TRUE(
        game.Until([&] { return game.Shows("FtueResultScreen") || FtueScreenFlow::Instance()->Target(); }));
    if (!game.Shows("FtueResultScreen")) TapNext(game);
  }
}

TEST(PracticeMatch, IsOfferedAfterTheFirstLessonAndBringsItsBricksOnce) {
  Driver game({.firstLevel = 0});
  std::string player = NewPlayer(game);
  PlayFirstMatch(game);
  game.Tap("collectRewardBtn");
  game.Until([&] { return game.Shows("btnPractice"); });
  EXPECT_FALSE(game.In([] { return ItemCollectAnimationManager::Instance()->itemAnimating(); }))
      << "it covers the bricks on their way to the counter";
  // Taken after the first match and its reward, so that only the practice match can make the
  // difference of seven.
  int before = BricksOf(game.Server(), player);
  game.Play(1);
  game.Shot(testing::TempDir() + "practice-offer.png");
  game.Tap("btnPractice");
  FollowTheHand(game);
  game.Play(4);
  EXPECT_EQ(BricksOf(game.Server(), player), before + kBricks);
  EXPECT_EQ(MoneyShown(game).bricks, before + kBricks);
  EXPECT_TRUE(game.Shows("brickIcon")) << "the winner's row names them";

  game.Tap("btnRematch");
  // The old result has to be gone first: FollowTheHand stops as soon as it sees that screen and
  // would return without a tap.
  game.Until([&] { return !game.Shows("FtueResultScreen"); });
  FollowTheHand(game);
  game.Play(0.3);
  // Reports the bricks by hand at an awkward moment, to see that the row still ends up showing 7.
  // The account must not change by it.
  game.In([] { FTUEManager::Instance()->onPracticeBricks(kBricks); });  // while the row still comes in
  game.Play(4);
  EXPECT_EQ(game.Text("bricks"), std::to_string(kBricks));
  EXPECT_EQ(BricksOf(game.Server(), player), before + kBricks) << "played again it gives nothing";
  game.Tap("Menu_Btn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  EXPECT_TRUE(game.In([] { return FtueFSM::IsCurrentState(eFTUEState::BuildBankState); }))
      << "the road goes on";
}

// The server may hear of it late, or its answer never comes.
TEST(PracticeMatch, ItsBricksComeWithTheNextLoginWhenTheAnswerIsLost) {
  // One round with an answer that is late and one with an answer that is lost. In both the bricks
  // must be there after the next start, and not twice.
  for (auto harm : {Middleman::Harm::Late, Middleman::Harm::Unheard}) {
    FarServer far;
    auto game = std::make_unique<Driver>(far.phone);
    std::string player = NewPlayer(*game);
    int before = BricksOf(far.server, player);
    Begin(*game);
    // Set only after the login, and for this one call, so everything else reaches the server
    // undisturbed.
    far.middleman.only = NetworkConstant::updateFtueFlag;
    far.middleman.harm = harm;
    FollowTheHand(*game);
    game->Play(1);
    // Closes the first game before another one starts on the same phone's data.
    game.reset();
    far.middleman.harm = Middleman::Harm::None;
    game = std::make_unique<Driver>(far.phone);
    WhoIsAtHome(*game);
    game->Play(5);
    EXPECT_EQ(BricksOf(far.server, player), before + kBricks);
    EXPECT_EQ(MoneyShown(*game).bricks, before + kBricks);
  }
}

TEST(PracticeMatch, IsToBeHadFromTheRulesAndNeedsNoConnection) {
  Driver game;
  std::string player = NewPlayer(game);
  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::HOWTOPLAY); });
  game.In([&] { game.Find("RectContent")->Get<Scroll>()->SetPosition(1); });
  game.Tap("BtnShowMe");
  game.Play(1);
  game.Tap("skipBtn");
  game.Until([&] { return game.Shows("btnPractice"); });
  game.Play(1);
  game.Tap("btnPractice");
  game.Until([] { return FtueScreenFlow::Instance()->Target() != nullptr; });
  // Stopped only once the hand is there, so the whole match and the 20 seconds after it pass
  // without a server. The bricks have to reach the account after the server is back.
  game.StopServer();
  FollowTheHand(game);
  game.Play(20);
  game.StartServer();
  game.Tap("Menu_Btn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen") && MoneyShown(game).bricks == kBricks; }));
  EXPECT_EQ(BricksOf(game.Server(), player), kBricks);
}

// Who starts for the first time without a connection has no account yet.
TEST(PracticeMatch, ItsBricksGoToWhoeverLogsInAfterIt) {
  // There is no server to make an account, so the story is passed without NewPlayer, and the id is
  // asked for only once the server runs.
  Driver game({.server = false});
  PassTheStory(game);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  Begin(game);
  FollowTheHand(game);
  game.Play(3);
  game.Tap("Menu_Btn");
  game.StartServer();
  std::string player = WhoIsAtHome(game);
  EXPECT_TRUE(game.Until([&] { return BricksOf(game.Server(), player) == kBricks; }));
}

TEST(PracticeMatch, CanBeLeftAtAnyTapWithoutALoss) {
  Driver game;
  NewPlayer(game);
  game.In([] { ThePlayer().CompModeWinStreak = 3; });
  // Leaves before the first tap, after three and after nine. The loop counts down its own copy.
  // The streak of 3 must outlast all three, and no reset may be noted.
  for (int taps : {0, 3, 9}) {
    Begin(game);
    for (; taps > 0; --taps) TapNext(game);
    game.Until([] { return FtueScreenFlow::Instance()->Target() != nullptr; });
    // The first may close the choice of a value.
    for (int back = 0; !game.Shows("btnLeave") && back < 3; ++back) {
      game.Back();
      game.Play(1);
    }
    game.Tap("btnLeave");
    ASSERT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));
  }
  EXPECT_EQ(game.In([] { return int(ThePlayer().CompModeWinStreak); }), 3);
  EXPECT_FALSE(game.In([] { return bool(ThePlayer().resetWinStreak); }));
}

// Whoever changes their mind about a value chooses the token once more.
TEST(PracticeMatch, GoesOnAfterAValueWasNotChosen) {
  Driver game;
  NewPlayer(game);
  Begin(game);
  auto page = [&] { return game.In([] { return FtueScreenFlow::Instance()->CurrentScreen(); }); };
  while (page() != EFtueIngameScreen::TokenAccumalationFtue) TapNext(game);
  game.Back();
  game.Play(1);
  EXPECT_EQ(page(), EFtueIngameScreen::TokenTapFtue);
  // Going back must not only show the token page again: the match has to be playable to its end
  // from there.
  FollowTheHand(game);
}

}  // namespace
