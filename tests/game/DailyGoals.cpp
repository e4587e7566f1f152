/*
 * Plays the daily goals from the player's side: reaching and collecting them, swapping them for a
 * video or gems, the countdown to new ones and the screens they lead to. Most tests share a
 * fixture that opens the list for a new player. Progress is counted at the server within a
 * transaction, the phone hears of it, and the test then taps or calls the screen and compares the
 * goals and the money with what was there before and what the server holds. Where answers must be
 * late, refused or slow, a middleman stands between phone and server and is switched on just
 * around the request in question.
 */
#include "server/DailyGoals.h"

#include "ads/mediation/AdController.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Milliseconds.h"
#include "engine/Device.h"
#include "net/Purse.h"
#include "phone/AdPages.h"
#include "phone/AnalyticsService.h"
#include "rewards/DailyGoalUI.h"
#include "rewards/GoalRoads.h"
#include "rewards/Goals.h"
#include "rewards/RewardRequests.h"
#include "server/FreeCoins.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/TakeReward.h"

namespace {

using Milliseconds::kDay;

struct GoalsScreen : testing::Test {
  Driver game;
  std::string player;
  void SetUp() override {
    player = NewPlayer(game);
    game.Play(6);
    game.Server().InTransaction([&] {
      auto account = *game.Server().players.Find(player);
      // Makes some room for energy, as a goal may pay in it and not all of it may fit.
      game.Server().players.Book(account, {.energies = -5}, "test");
    });
    game.Tap("btnDailyGoals");
    game.Play(2);
  }
  // Gives a copy, so a goal noted before a claim can be compared with the one that stands in its
  // place later. The phone is a parameter because one test reads from a second installation.
  Goal At(size_t place, Driver& phone) {
    return phone.In([&] { return OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.at(place); });
  }
  // Takes the target from the phone's copy of the goal and counts all of it at the server in one
  // go, which is enough whatever progress there was. With a target of 3, the goal gets 3 more.
  void Reach(size_t place) {
    Goal goal = At(place, game);
    game.Server().InTransaction([&] {
      auto account = *game.Server().players.Find(player);
      CountForGoals(game.Server(), account, GoalType(goal.type), goal.target);
    });
    game.Play(2);  // the phone hears of it and asks
  }
  Money AtServer() { return MoneyAt(game.Server(), player); }
};

TEST_F(GoalsScreen, ADayOfGoalsOpensTheChests) {
  int chests = 0;
  for (size_t claims = 0; claims < 10; ++claims) {
    // Walks through the four places in turn: claims 0 to 3 and 4 to 7 take each place once, 8 and
    // 9 take places 0 and 1 again. A place is thus collected repeatedly, each time with a new goal
    // in it.
    size_t place = claims % 4;
    Goal before = At(place, game);
    Reach(place);
    game.Tap("dailyGoalCollectButton");
    game.Play(1);
    if (game.Shows("Btn_Collect")) game.Tap("Btn_Collect");  // there is no room for all of the energy
    game.Play(4);
    if (game.Shows("ChestReveal(Clone)")) {
      ++chests;
      TakeWhatIsInIt(game);
    }
    game.Play(4);
    EXPECT_EQ(MoneyShown(game), AtServer());
    EXPECT_NE(At(place, game).id, before.id) << "the next one stands there";
  }
  EXPECT_GE(chests, 2);
}

TEST_F(GoalsScreen, AllCollectedAtOnceMakeRoomForTheNext) {
  std::vector<int> before;
  for (size_t place = 0; place < 4; ++place) {
    Reach(place);
    before.push_back(At(place, game).id);
  }
  // The four claims are made in one step with no time played in between, so none of them waits for
  // the answer to the one before.
  game.In([] {
    for (int place = 0; place < 4; ++place) DailyGoalUI::Instance()->CollectReward(place);
  });
  TakeWhatIsInIt(game);
  game.Play(6);
  for (size_t place = 0; place < 4; ++place) EXPECT_NE(At(place, game).id, before[place]) << place;
}

TEST_F(GoalsScreen, TheNextOneIsInSightAlsoWhenThePlayerLeftAsItTurnedUp) {
  Reach(0);
  int before = At(0, game).id;
  game.Tap("dailyGoalCollectButton");
  // Waits just until the new goal is in the data and leaves at once, while its entry is still
  // turning up. When the list is opened again, the face must have its full height of 1 and not
  // what it had when the player left.
  EXPECT_TRUE(game.Until([&] { return At(0, game).id != before; }));
  game.Back();
  game.Play(1);
  game.Tap("btnDailyGoals");
  game.Play(2);
  EXPECT_EQ(game.Find("DailyGoal")->FindBelow("face")->Scale().y, 1);
}

TEST_F(GoalsScreen, AClaimWhoseAnswerGetsLostCostsNothing) {
  Reach(0);
  Money before = AtServer();
  game.Tap("dailyGoalCollectButton");
  // No time is played between the tap and the stop, so the phone is left without an answer to its
  // claim. It then has 40 seconds without a server and 30 with one to get over it.
  game.StopServer();
  game.Play(40);
  game.StartServer();
  game.Play(30);
  // The claim may have been settled by now, or the goal may stand there to be collected again.
  // Either will do, as long as the reward has reached the server's books in the end.
  if (game.Shows("dailyGoalCollectButton")) game.Tap("dailyGoalCollectButton");
  game.Play(6);
  EXPECT_NE(AtServer(), before);
  EXPECT_EQ(MoneyShown(game), AtServer());
}

TEST(DailyGoals, AClaimWhoseAnswerComesTooLateStillBringsItsChest) {
  FarServer far;
  far.middleman.only = NetworkConstant::claimGoalRewards;
  Driver game(far.phone);
  std::string player = NewPlayer(game);
  game.Play(6);
  game.Tap("btnDailyGoals");
  game.Play(2);
  // Which goal brings a chest isn't known beforehand, so one place after the other is collected,
  // each with a late answer, until a chest shows up or the four places are through.
  for (size_t place = 0; place < 4 && !game.Shows("ChestReveal(Clone)"); ++place) {
    Goal goal = game.In([&] { return OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.at(place); });
    far.server.InTransaction([&] {
      auto account = *far.server.players.Find(player);
      // Takes whatever energy there is, read afresh in each round, so that a reward in energy
      // finds room.
      far.server.players.Book(account, {.energies = -account.profile.energies}, "test");
      CountForGoals(far.server, account, GoalType(goal.type), goal.target);
    });
    game.Play(2);
    far.middleman.harm = Middleman::Harm::Late;
    game.Tap("dailyGoalCollectButton");
    if (game.Shows("Btn_Collect")) game.Tap("Btn_Collect");
    game.Play(3);
    // The harm ends after about three seconds, and the 14 that follow are for the phone to get its
    // answer after all and to bring up the chest.
    far.middleman.harm = Middleman::Harm::None;
    game.Play(14);
  }
  ASSERT_TRUE(game.Shows("ChestReveal(Clone)"));
  TakeWhatIsInIt(game);
  game.Play(5);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player));
}

// On a slow line the list is still on its way when the player collects.
TEST(DailyGoals, ARewardFliesOnceWhateverElseIsAnsweredMeanwhile) {
  FarServer far;
  Driver game(far.phone);
  std::string player = NewPlayer(game);
  game.Play(6);
  game.Tap("btnDailyGoals");
  game.Play(2);
  Goal goal = game.In([] { return OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.at(0); });
  far.server.InTransaction([&] {
    auto account = *far.server.players.Find(player);
    CountForGoals(far.server, account, GoalType(goal.type), goal.target);
  });
  game.Play(2);
  int claims = 0;
  game.In([&] {
    // Each report that contains the words adds 1, as the comparison gives a bool. The handler is
    // added before the claim, or the report of it would be missed.
    Of<AnalyticsService>().onReport += {RewardRequests::Instance().get(), [&](const std::string& report) {
                                          claims += report.find("_reward_collected") != report.npos;
                                        }};
  });
  far.middleman.only = NetworkConstant::claimGoalRewards;
  far.middleman.harm = Middleman::Harm::Late;
  game.Tap("dailyGoalCollectButton");
  // Asks for the list right after the claim. Only the claim is held up, so the list is answered
  // first, and that must not make the reward fly a second time.
  game.In([] { RewardRequests::Instance()->GetCurrentGoals(); });
  game.Play(1);
  far.middleman.harm = Middleman::Harm::None;
  game.Play(10);
  EXPECT_EQ(claims, 1);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, player));
}

TEST(DailyGoals, OpenOnTheMapOnlyWhileThePlayerWaitsForThem) {
  FarServer far;
  Driver game(far.phone);
  NewPlayer(game);
  game.Play(5);
  game.Tap("btnBrassmoor");
  ASSERT_TRUE(game.Until([&] { return game.Shows("btn_DailyGoal"); }));
  game.Play(8);
  far.middleman.only = NetworkConstant::getCurrentGoals;
  far.middleman.harm = Middleman::Harm::Fails;
  game.Tap("btn_DailyGoal");
  game.Play(5);
  far.middleman.harm = Middleman::Harm::None;
  // The player's own request has failed by now. This list arrives without the player asking for
  // it, so it must not open the panel over the map.
  game.In([] { RewardRequests::Instance()->GetCurrentGoals(); });
  game.Play(5);
  EXPECT_FALSE(game.Shows("DailyGoalPanel"));
  // A slow answer leaves time for the second tap. The player has gone on to the book by the time
  // the goals arrive, and there the player must stay.
  far.middleman.delay = 0.8;
  game.Tap("btn_DailyGoal");
  game.Tap("btn_VeritcalBar");
  game.Play(5);
  EXPECT_TRUE(game.Shows("BookMapScreen"));
}

// All countdowns end at the same moment.
TEST(DailyGoals, DontFloodAServerThatCantAnswerAtMidnight) {
  FarServer far;
  // Cuts the time down to the last midnight in UTC and goes back 30 seconds: 10:00 on the fifth
  // becomes 23:59:30 on the fourth. The minute played below therefore passes midnight. It is set
  // before the driver starts, so the phone never sees the clock jump.
  far.loop.SetUtc(far.loop.UtcMilliseconds() / kDay * kDay - 30 * Milliseconds::kSecond);
  Driver game(far.phone);
  NewPlayer(game);
  game.Tap("btnDailyGoals");
  game.Play(2);
  far.middleman.only = NetworkConstant::getCurrentGoals;
  far.middleman.harm = Middleman::Harm::Fails;
  // Forgets what was asked for while the list was opened, so the count below holds just the
  // requests around midnight.
  far.middleman.heard.clear();
  game.Play(60);
  EXPECT_EQ(game.Text("TimerText"), "00:00:00");
  EXPECT_LT(far.middleman.heard["/api/v1" + std::string(NetworkConstant::getCurrentGoals)], 15);
  far.middleman.harm = Middleman::Harm::None;
  // Soon after midnight nearly a whole day is left. The test leaves up to ten minutes for the
  // phone to ask again, as it may have slowed down.
  EXPECT_TRUE(game.Until([&] { return game.Text("TimerText").starts_with("23:5"); }));
}

TEST_F(GoalsScreen, TheCountdownEndsWithNewGoals) {
  Reach(3);
  game.Back();
  game.Play(1);
  auto& loop = game.TheLoop();
  // Sets the clock to ten seconds before the coming midnight. After the 2 seconds below, about 8
  // are left and the text begins with 00:00:0; 12 more lead about 4 past midnight, where it reads
  // something like 23:59:56. The last digit is left out of the comparison, since it depends on how
  // long the taps take.
  loop.SetUtc(loop.UtcMilliseconds() / kDay * kDay + kDay - 10'000);
  game.Tap("btnDailyGoals");
  game.Play(2);
  EXPECT_EQ(game.Text("TimerText").substr(0, 7), "00:00:0");
  std::vector<int> before;
  for (size_t place = 0; place < 4; ++place) before.push_back(At(place, game).id);
  game.Play(12);
  EXPECT_EQ(game.Text("TimerText").substr(0, 7), "23:59:5");
  for (size_t place = 0; place < 3; ++place) EXPECT_NE(At(place, game).id, before[place]);
  EXPECT_EQ(At(3, game).id, before[3]) << "what was reached can still be collected";
}

// The other installation stands for a game that was killed right after the claim.
TEST_F(GoalsScreen, AClaimedGoalMakesRoomForTheNextAfterARestart) {
  Reach(0);
  Goal goal = At(0, game);
  // The claim itself goes through, but the request for the next goal is refused. That leaves the
  // phone with a goal that is claimed and not yet replaced, which is the state to be restarted
  // from.
  game.Server().Add(
      {{{"POST", NetworkConstant::updateGoal, [](Call&) -> Json { throw Refusal("killed"); }}}, {}, {}});
  game.Tap("dailyGoalCollectButton");
  game.Play(3);
  // The first game is never closed properly here, so what it knows is written down by hand before
  // the second one reads the same folder.
  game.In([] { Of<Device>().SavePreferences(); });
  ASSERT_TRUE(At(0, game).goalClaimed);
  game.StopServer();
  Driver again({.data = game.Data()});
  again.Until([&] { return again.Shows("MainMenuScreen"); });
  again.Play(6);
  again.Tap("btnDailyGoals");
  EXPECT_TRUE(again.Until([&] { return At(0, again).id != goal.id; }));
  EXPECT_FALSE(At(0, again).goalClaimed);
}

TEST_F(GoalsScreen, AnEmptyEntryTakesNoPlace) {
  // The list begins with null. If that took a place, goal 7 would stand at place 1 and not at 0.
  auto told = [](Call&) {
    return *Json::Parse(R"({"dailyGoals": {"goals": [null, {"id": 7, "name": "goals.win", "target": 1}]}})");
  };
  game.Server().Add({{{"GET", NetworkConstant::getCurrentGoals, told}}, {}, {}});
  game.In([] { RewardRequests::Instance()->GetCurrentGoals(); });
  game.Play(1);
  EXPECT_EQ(At(0, game).id, 7);
}

TEST_F(GoalsScreen, AnotherGoalCostsAVideoTwiceAndThenGems) {
  // Opens the question about another goal, leaves it open and tells which of the two prices it
  // offers.
  auto swaps = [&] {
    game.Tap("resetGoalBtn");
    game.Play(1);
    return game.Shows("ReplaceWithGemsBtn") ? "ReplaceWithGemsBtn" : "ReplaceWithWatchBtn";
  };
  EXPECT_STREQ(swaps(), "ReplaceWithWatchBtn");
  game.Back();
  game.Play(0.5);
  EXPECT_TRUE(game.Shows("DailyGoalPanel")) << "the back key closes only the question";
  // The driver taps the nearest one: the first or the last.
  game.In([] {
    // Sets the count for all four places, as it doesn't matter then which of the buttons the
    // driver taps. Two videos each are what turns the price into gems.
    for (int i = 0; i < 4; ++i) Of<Device>().Protected().Set("watchCount" + std::to_string(i), 2);
  });
  int64_t gems = AtServer().gems;
  EXPECT_STREQ(swaps(), "ReplaceWithGemsBtn");
  game.Tap("ReplaceWithGemsBtn");
  game.Play(3);
  EXPECT_EQ(AtServer().gems, gems - 5);
  EXPECT_EQ(MoneyShown(game), AtServer());
}

TEST_F(GoalsScreen, ASwapForAVideoIsCountedOnceItWasWatched) {
  Goal goal = At(0, game);
  // Plays one swap of place 0 with an ad that ends in the given way, and returns how many videos
  // the phone has counted for that place. A closed ad leaves both the count and the goal as they
  // were.
  auto watch = [&](const char* outcome) {
    game.In([&] {
      Of<AdNetworks>().Behave(outcome);
      AdController::Instance()->ResetAllAds();
      DailyGoalUI::Instance()->ReplaceGoal(0);
    });
    game.Play(1);
    game.Tap("ReplaceWithWatchBtn");
    game.Play(10);
    return game.In([] { return Of<Device>().Protected().GetInt("watchCount0"); });
  };
  EXPECT_EQ(watch("closed"), 0);
  EXPECT_EQ(At(0, game).id, goal.id);
  EXPECT_EQ(watch("reward"), 1);
  EXPECT_NE(At(0, game).id, goal.id);
  EXPECT_EQ(watch("reward"), 2);
  // Another phone of the player has counted none.
  game.In([] {
    // The phone's own count is back at 0, and gems are still asked for. The price therefore can't
    // rest on that count alone.
    Of<Device>().Protected().Set("watchCount0", 0);
    DailyGoalUI::Instance()->ReplaceGoal(0);
  });
  EXPECT_TRUE(game.Until([&] { return game.Shows("ReplaceWithGemsBtn"); }));
}

TEST_F(GoalsScreen, ASwapForAVideoComesAlsoWhenTheMenuBeginsAnewMeanwhile) {
  Goal goal = At(1, game);
  game.In([] {
    Of<AdNetworks>().Behave("");
    AdController::Instance()->ResetAllAds();
    DailyGoalUI::Instance()->ReplaceGoal(1);
  });
  game.Play(1);
  game.Tap("ReplaceWithWatchBtn");
  // The menu must begin anew while the ad is on. The panel that asked for the swap belongs to the
  // old menu, yet the new goal has to come and the video has to be counted once.
  ASSERT_TRUE(game.Until([&] { return game.Shows("AdPage(Clone)"); }));
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None); });
  game.Play(20);
  EXPECT_NE(At(1, game).id, goal.id);
  EXPECT_EQ(game.In([] { return Of<Device>().Protected().GetInt("watchCount1"); }), 1);
}

TEST_F(GoalsScreen, ASwapForAVideoCountsForItsOwnPlace) {
  Goal goal = At(0, game);
  game.In([] {
    // Both calls are made in one step, so place 1 is the last one asked about when the answer for
    // place 0 comes. The count must go to the place the swap was made for.
    DailyGoalUI::Instance()->Swap(0, 0);
    DailyGoalUI::Instance()->ReplaceGoal(1);  // the player asks about the next one before the answer comes
  });
  ASSERT_TRUE(game.Until([&] { return At(0, game).id != goal.id; }));
  auto videos = [&](const char* place) {
    return game.In([&] { return Of<Device>().Protected().GetInt(place); });
  };
  EXPECT_EQ(videos("watchCount0"), 1);
  EXPECT_EQ(videos("watchCount1"), 0);
}

TEST_F(GoalsScreen, EachGoalLeadsToWhereItIsDone) {
  struct Case {
    GoalType type;
    int gameType, players;
    const char* leadsTo;
  };
  for (auto& [type, gameType, players, leadsTo] :
       {Case{GoalType::Win, 0, 2, "OnlineMultiplayerLobbyScreen"},
        {GoalType::Capture, 0, 4, "OnlineMultiplayerLobbyScreen"},
        {GoalType::PlayWithFriends, 1, 2, "PrivateMultiplayerLobbyScreen"},
        {GoalType::Play, 0, 3, "MainMenuScreen"},
        {GoalType::Spin, 0, 0, "SpinWheelScreen"},
        {GoalType::Police, 0, 0, "ShieldPopup(Clone)"},
        {GoalType::Build, 0, 0, "InsufficientPopup(Clone)"},
        {GoalType::Bank, 0, 0, "BuildBankPopup"}}) {
    SCOPED_TRACE(leadsTo);
    // Every case starts from the goals again, whatever screen the one before has led to.
    game.In([&] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::DAILYGOALS); });
    game.Play(1);
    game.In([&] { GoToGoal({.type = int(type), .gameType = gameType, .players = players}); });
    EXPECT_TRUE(game.Until([&] { return game.Shows(leadsTo); }));
    game.Play(1);
    // Some goals lead to a popup, which would still lie over the screen in the next case.
    if (game.In([] { return ScreenFlow::Instance()->IsPopActive(); })) game.Back();
    game.Play(1);
  }
  // From the map as well.
  game.Back();
  game.Play(1);
  game.Tap("btn_DailyGoal");
  EXPECT_TRUE(game.Until([&] { return game.Shows("DailyGoalPanel"); }));
  game.Tap("resetGoalBtn");
  game.Play(1);
  game.Back();
  game.Play(1);
  EXPECT_TRUE(game.Shows("DailyGoalPanel")) << "only the offer of another one is closed";
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("btn_DailyGoal"); }));
  game.Tap("btn_DailyGoal");
  game.Until([&] { return game.Shows("DailyGoalPanel"); });
  // Stored at the server without telling the phone, so it is waiting when the wheel is opened from
  // the map. Its button must stay away there and is tapped once the player has gone back.
  game.Server().players.Store(player, FreeCoins::kept, FreeCoins{500});
  game.In([] { GoToGoal({.type = int(GoalType::Spin)}); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("SpinWheelScreen"); }));
  game.Play(5);
  EXPECT_FALSE(game.Shows("claimButton")) << "whatever else there is waits until the player is back";
  game.Back();
  game.Tap("claimButton");
}

}  // namespace
