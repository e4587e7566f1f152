/*
 * Plays the prize wheel from the first tap to the money won, on a simulated phone and server. The
 * Wheel tests talk to the server directly, while the FarWheel tests put a middleman in between who
 * makes answers late or lets them fail. A tap or EarnSpin asks for a turn, the seconds played let
 * the answer and the turning pass, and then the money shown is held against the server's. Those
 * seconds are part of the tests, as a check made too early would find the wheel still turning.
 */
#include "account/LoginManager.h"
#include "ads/mediation/AdController.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Milliseconds.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "net/TimeSynchronizer.h"
#include "phone/AdPages.h"
#include "rewards/SpinWheelManager.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

// In seconds, as Play takes them: 4 * 3600 = 14400.
constexpr double kFourHours = 4 * 3600;

struct Wheel : testing::Test {
  Driver game;
  void SetUp() override {
    NewPlayer(game);
    game.Play(6);
    // With room for what can be won.
    auto account = *game.Server().players.Find(game.In([] { return ThePlayer().UserId(); }));
    game.Server().players.Book(account, {.energies = -5}, "test");
    // The booking above went past the game, so it asks for its profile again before its money can
    // match the server's.
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
    game.Play(1);
  }
  Money AtServer() {
    return MoneyAt(game.Server(), game.In([] { return ThePlayer().UserId(); }));
  }
  void Watch(const char* outcome) {
    game.In([&] {
      // The outcome is set before the reset, so that ads fetched afterwards already follow it.
      Of<AdNetworks>().Behave(outcome);
      AdController::Instance()->ResetAllAds();
    });
    game.Tap("btnWatchAd");
  }
};

TEST_F(Wheel, TurnsOnceForNothingThenForVideosUntilItIsFreeAgain) {
  Money before = AtServer();
  game.Tap("btnFreeSpin");
  game.Play(0.5);
  game.Back();  // it turns to its end
  EXPECT_TRUE(game.Shows("SpinWheelScreen"));
  EXPECT_EQ(MoneyShown(game), before) << "the prize is seen when it lands";
  game.Play(12);
  EXPECT_NE(AtServer(), before);
  EXPECT_EQ(MoneyShown(game), AtServer());
  EXPECT_FALSE(game.Shows("btnFreeSpin"));

  // The counter goes 3, 2, 1. A video closed early must not use one up; if it did, the next round
  // would find one less than expected.
  for (int left = 3; left > 0; --left) {
    EXPECT_EQ(game.Text("txtAdCounter"), std::to_string(left));
    before = AtServer();
    Watch("closed");
    game.Play(8);
    EXPECT_EQ(AtServer(), before);
    Watch("reward");
    game.Play(18);
    EXPECT_EQ(MoneyShown(game), AtServer());
  }
  EXPECT_FALSE(game.Shows("btnWatchAd"));
  game.Play(kFourHours);
  EXPECT_TRUE(game.Shows("btnFreeSpin"));
}

TEST_F(Wheel, StandsInItsPlaceHoweverQuicklyThePlayerComesAndGoes) {
  auto place = [&] { return game.Find("SpinWheelScreen")->FindBelow("wheel")->Position().x; };
  float before = place();
  // With 0.2 seconds between opening and leaving, movements of the screen can overlap. A wheel
  // that took a half-way place for its own would drift from round to round.
  for (int times = 0; times < 4; ++times) {
    game.Back();
    game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
    game.Play(0.2);
  }
  game.Play(1);
  EXPECT_EQ(place(), before);
}

TEST_F(Wheel, LeftOpenOverMidnightOffersTheNewDaysVideos) {
  Loop& loop = game.TheLoop();
  // The whole days so far plus one give the next midnight, and 20'000 milliseconds less put the
  // clock 20 seconds before it.
  loop.SetUtc((loop.UtcMilliseconds() / Milliseconds::kDay + 1) * Milliseconds::kDay - 20'000);
  game.In([] { TimeSynchronizer::Instance()->RecordTimeStamp(); });
  game.Tap("btnFreeSpin");
  game.Play(12);
  game.In([] { ThePlayer().swCapAds = 0; });
  game.Play(2);
  EXPECT_FALSE(game.Shows("btnWatchAd"));
  // Of the 20 seconds 12 and 2 are gone, so these 10 lead past midnight.
  game.Play(10);
  EXPECT_TRUE(game.Shows("btnWatchAd"));
}

TEST_F(Wheel, AnAnswerThatGetsLostCostsNoTurnAndNoButton) {
  game.Tap("btnFreeSpin");
  game.StopServer();
  game.Play(40);
  game.StartServer();
  // Either button will do, since the turn may or may not have been booked before the server
  // stopped.
  EXPECT_TRUE(game.Until([&] { return game.Shows("btnFreeSpin") || game.Shows("btnWatchAd"); }));
  game.Play(5);
  EXPECT_EQ(MoneyShown(game), AtServer());
}

// Neither the turn nor the profile is heard of for a while.
TEST(FarWheel, AVideoBringsOneTurnAlsoWhenAnswersGetLost) {
  FarServer far;
  Driver game(far.phone);
  auto id = NewPlayer(game);
  auto turns = [&] { return far.server.players.TimesBooked(*far.server.players.Find(id), "wheel"); };
  game.Play(6);
  game.In([] {
    // Makes the free turn look used just now, so that the one booking counted below is the
    // video's.
    ThePlayer().lastSpin = double(TheLoop().UtcMilliseconds());
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL);
  });
  game.Play(1);
  game.In([] { SpinWheelManager::EarnSpin(); });
  far.middleman.harm = Middleman::Harm::Late;
  game.Play(15);
  EXPECT_EQ(turns(), 1);
  far.middleman.harm = Middleman::Harm::None;
  game.Play(15);
  EXPECT_EQ(turns(), 1);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, id));
}

TEST(FarWheel, AVideosTurnWaitsForWhoeverHasClosedTheGame) {
  FarServer far;
  // Optional, so that emplace can end the first game and start a second on the same phone, which
  // must still know of the turn earned.
  std::optional<Driver> game(far.phone);
  auto id = NewPlayer(*game);
  game->In([] { SpinWheelManager::EarnSpin(); });
  game.emplace(far.phone);
  EXPECT_EQ(WhoIsAtHome(*game), id);
  game->Play(2);
  game->In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
  EXPECT_TRUE(game->Until([&] { return game->Shows("RewardCard(Clone)"); }));
  game->Play(20);
  EXPECT_EQ(far.server.players.TimesBooked(*far.server.players.Find(id), "wheel"), 1);
}

TEST(FarWheel, AVideosTurnWaitsWhileTheServerIsOutOfOrderAndHoldsNobodyBack) {
  FarServer far;
  Driver game(far.phone);
  auto id = NewPlayer(game);
  game.Play(6);
  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
  game.Tap("btnFreeSpin");
  game.Play(12);
  // Narrows the harm to the spin call, so that a player who can't leave would be held by the turn
  // alone.
  far.middleman.only = NetworkConstant::spinWheel;
  far.middleman.harm = Middleman::Harm::Fails;
  game.In([] { SpinWheelManager::EarnSpin(); });
  game.Play(6);
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("MainMenuScreen"); }));

  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
  far.middleman.harm = Middleman::Harm::None;
  game.Tap("btnWatchAd");
  EXPECT_TRUE(game.Until([&] { return game.Shows("RewardCard(Clone)"); })) << "without another video";
  game.Play(20);
  // One booking for the free turn and one for the video's, however often the second was asked for.
  EXPECT_EQ(far.server.players.TimesBooked(*far.server.players.Find(id), "wheel"), 2);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, id));
}

TEST(FarWheel, ThePrizeIsSeenAlsoWhenItsFirstAnswerGetsLost) {
  FarServer far;
  Driver game(far.phone);
  auto id = NewPlayer(game);
  game.Play(6);
  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
  game.Play(1);
  far.middleman.only = NetworkConstant::spinWheel;
  far.middleman.harm = Middleman::Harm::Late;
  game.Tap("btnFreeSpin");
  game.Play(4);
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([&] { return game.Shows("RewardCard(Clone)"); }));
  game.Play(10);
  EXPECT_EQ(far.server.players.TimesBooked(*far.server.players.Find(id), "wheel"), 1);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, id));
}

TEST(FarWheel, WhoLeavesBeforeTheAnswerHasThePrizeAndFindsTheWheelAtRest) {
  FarServer far;
  Driver game(far.phone);
  auto id = NewPlayer(game);
  game.Play(6);
  auto open = [&] {
    game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
    game.Play(1);
  };
  open();
  far.middleman.only = NetworkConstant::spinWheel;
  far.middleman.harm = Middleman::Harm::Late;
  game.Tap("btnFreeSpin");
  game.Tap("btn_EnergyBuy");
  far.middleman.harm = Middleman::Harm::None;  // the game asks once more after a while
  game.Play(6);
  EXPECT_EQ(far.server.players.TimesBooked(*far.server.players.Find(id), "wheel"), 1);
  EXPECT_EQ(MoneyShown(game), MoneyAt(far.server, id));
  open();
  game.Play(2);
  EXPECT_TRUE(game.Shows("btnWatchAd"));
  // The prize is in the purse already, so coming back must not bring its card again.
  EXPECT_FALSE(game.Shows("RewardCard(Clone)"));
}

}  // namespace
