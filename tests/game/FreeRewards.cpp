/*
 * Collects the gift and the reward videos on the free rewards screen and compares two balances:
 * what the server has booked and what the counters show. Open has to come first in a test, because
 * it makes the player whose id AtServer looks up and brings up the screen whose buttons Watch
 * taps. Tests that pass the fixture's loop start at a known hour; those with a FarServer let its
 * middleman disturb the claim on its way. A reward may be booked long before it is shown, so most
 * steps play some seconds before they compare.
 */
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "ads/mediation/AdController.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Milliseconds.h"
#include "engine/ui/Button.h"
#include "menu/InsufficientPopups.h"
#include "net/InternetReachability.h"
#include "net/Purse.h"
#include "phone/AdPages.h"
#include "rewards/RewardRequests.h"
#include "rewards/RewardVideos.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

// In seconds, as Driver::Play takes them. kDay is in milliseconds, like the loop's UTC time, so
// the two don't belong in one sum.
constexpr double kMinute = 60;
using Milliseconds::kDay;

struct FreeRewards : testing::Test, Installation {
  Loop loop{Loop::Time::Driven};
  // Set by Open and empty until then; AtServer has nobody to look up before that.
  std::string player;

  // At noon, so that only the tests that want to see a new day meet one.
  FreeRewards() { loop.SetUtc(loop.UtcMilliseconds() / kDay * kDay + kDay / 2); }

  void Open(Driver& game, GameServer& server) {
    player = NewPlayer(game);
    game.Until([] { return InternetReachability::Instance()->IsOnline(); });
    // With room for what can be won.
    auto account = *server.players.Find(player);
    // Takes five energies away in the server's books, past the phone. The phone learns of it by
    // fetching the profile, which therefore comes next.
    server.players.Book(account, {.energies = -5}, "test");
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(3);
    game.Tap("Btn_FreeRewards");
    game.Play(1);
  }
  // Taps the collect button of a video, counted from 1. The outcome is set and the ads are reset
  // before the tap, so that the video it starts ends in the way the test wants.
  static void Watch(Driver& game, int video, const char* outcome = "reward") {
    game.In([&] {
      Of<AdNetworks>().Behave(outcome);
      AdController::Instance()->ResetAllAds();
    });
    game.Tap("video" + std::to_string(video) + "/btnCollect");
  }
  Money AtServer(GameServer& server) { return MoneyAt(server, player); }
};

TEST_F(FreeRewards, AGiftFliesToItsCounter) {
  Driver game({.loop = &loop});
  Open(game, game.Server());
  Money before = AtServer(game.Server());
  game.Tap("gift/btnCollect");
  EXPECT_EQ(MoneyShown(game), before) << "it is seen when it lands";
  game.Play(6);
  before.coins += 100;
  EXPECT_EQ(AtServer(game.Server()), before);
  EXPECT_EQ(MoneyShown(game), before);
  // The gift can be had again after eight hours. Some six seconds have passed, so 7 hours, 59
  // minutes and a few seconds remain; the seconds are left out of the comparison.
  EXPECT_TRUE(game.Text("collectedText").starts_with("07h:59m:"));
}

TEST_F(FreeRewards, EachVideoOpensTheNextOneAndTomorrowTheyBeginAnew) {
  // Half a day less 40 minutes after noon is 23:20 UTC. Five videos of about 26 seconds and four
  // waits of five minutes lead to roughly 23:42, still the same day. The 20 minutes at the end
  // then cross midnight.
  loop.SetUtc(loop.UtcMilliseconds() + kDay / 2 - 40 * 60'000);
  Driver game({.loop = &loop});
  Open(game, game.Server());
  for (int video = 1; video <= 5; ++video) {
    SCOPED_TRACE(video);
    Money before = AtServer(game.Server());
    // A video closed early must pay nothing and must leave its button usable, as the second Watch
    // taps the same one.
    Watch(game, video, "closed");
    game.Play(8);
    EXPECT_EQ(AtServer(game.Server()), before);
    Watch(game, video);
    game.Play(18);
    EXPECT_NE(AtServer(game.Server()), before);
    EXPECT_EQ(MoneyShown(game), AtServer(game.Server()));
    // NextVideo counts from 0 and the buttons from 1: after video1 it gives 1, which stands for
    // video2, and after the fifth it gives 5.
    EXPECT_EQ(game.In([] { return OfPlayer<RewardVideos>().NextVideo(); }), video);
    EXPECT_TRUE(game.Shows("VideoRewardTime"));
    // The next video opens after five minutes. After the fifth there is none to wait for, and the
    // timer runs on until the new day.
    if (video < 5) game.Play(5 * kMinute);
  }
  game.Play(20 * kMinute);
  EXPECT_FALSE(game.Shows("VideoRewardTime"));
  game.Tap("video1/btnCollect");
}

TEST_F(FreeRewards, AtHomeTheyBeginAnewTomorrowAsWell) {
  // One minute before midnight UTC. The video has to be counted before the day turns, and the
  // count has to fall back to 0 afterwards although the rewards screen has been left.
  loop.SetUtc(loop.UtcMilliseconds() + kDay / 2 - 60'000);
  Driver game({.loop = &loop});
  Open(game, game.Server());
  Watch(game, 1);
  ASSERT_TRUE(game.Until([] { return OfPlayer<RewardVideos>().NextVideo() == 1; }));
  game.Back();
  EXPECT_TRUE(game.Until([] { return OfPlayer<RewardVideos>().NextVideo() == 0; }));
}

TEST_F(FreeRewards, NobodyWatchesAVideoUnaskedForEnergyWithoutRoom) {
  Driver game({.loop = &loop});
  Open(game, game.Server());
  Watch(game, 1);
  // Ten seconds more than the five minutes between two videos, so video2 is open by now.
  game.Play(5 * kMinute + 10);
  auto account = *game.Server().players.Find(player);
  // Gives back the five energies that Open took, so the room is gone before the second video is
  // tapped.
  game.Server().players.Book(account, {.energies = 5}, "test");
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(1);
  // Without room the tap leads to a question first. Btn_Cancel leaves the video uncollected, so it
  // can be tapped again; Btn_Collect goes through with it and brings the tick.
  Watch(game, 2);
  game.Tap("Btn_Cancel");
  game.Play(10);
  EXPECT_TRUE(game.Shows("video2/btnCollect"));
  Watch(game, 2);
  game.Tap("Btn_Collect");
  game.Play(10);
  EXPECT_TRUE(game.Shows("video2/CollectTickMarkObj"));
}

TEST_F(FreeRewards, ALostAnswerCostsNothingAndGivesNothingTwice) {
  FarServer far;
  Driver game(far.phone);
  Open(game, far.server);
  Money before = AtServer(far.server);
  far.middleman.only = NetworkConstant::ClaimFreeReward;
  far.middleman.harm = Middleman::Harm::Late;
  game.Tap("gift/btnCollect");
  game.Play(40);
  // Booked once, although the answer is late and the phone may ask again within these 40 seconds.
  // A second booking would show as 200.
  before.coins += 100;
  EXPECT_EQ(AtServer(far.server), before);
  EXPECT_EQ(MoneyShown(game), before);
  EXPECT_TRUE(game.Shows("TimerImage"));

  Watch(game, 1);
  game.Play(20);
  far.middleman.harm = Middleman::Harm::None;
  game.Tap("okayBtn");  // the reward came later, and the player is told
  game.Play(3);
  before.coins += 100;
  EXPECT_EQ(AtServer(far.server), before);
  EXPECT_EQ(MoneyShown(game), before);
  EXPECT_EQ(game.In([] { return OfPlayer<RewardVideos>().NextVideo(); }), 1);
}

// On a slow line the list is still on its way when the player collects.
TEST_F(FreeRewards, WhatWasTappedWaitsForItsOwnAnswer) {
  FarServer far;
  Driver game(far.phone);
  Open(game, far.server);
  far.middleman.only = NetworkConstant::ClaimFreeReward;
  far.middleman.harm = Middleman::Harm::Late;
  game.Tap("gift/btnCollect");
  game.In([] { RewardRequests::Instance()->GetFreeRewards(); });
  game.Play(1);
  // The list asked for after the tap isn't held up, since the middleman harms ClaimFreeReward
  // alone. Its answer comes first and still offers the gift, but it mustn't free the button while
  // the claim is open.
  EXPECT_FALSE(game.Find("gift/btnCollect")->Get<Button>()->IsUsable());
  far.middleman.harm = Middleman::Harm::None;
  game.Play(10);
  EXPECT_TRUE(game.Shows("TimerImage"));
  EXPECT_TRUE(game.Find("video1/btnCollect")->Get<Button>()->IsUsable());
}

TEST_F(FreeRewards, AVideoPaysAlsoWhenTheMenuBeginsAnewMeanwhile) {
  Driver game({.loop = &loop});
  Open(game, game.Server());
  Money before = AtServer(game.Server());
  Watch(game, 1, "");
  game.Until([&] { return game.Shows("AdPage(Clone)"); });
  // Replaces the menu while the ad page lies over it. The screen that started the video is gone
  // when the reward comes, so paying can't depend on it.
  game.In([] { SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None); });
  game.Play(20);
  before.coins += 100;
  EXPECT_EQ(AtServer(game.Server()), before);
  EXPECT_EQ(MoneyShown(game), before);
}

TEST_F(FreeRewards, WhatTheServerWasntToldWaitsForItsPlayer) {
  FarServer far;
  Driver game(far.phone);
  Open(game, far.server);
  game.Tap("gift/btnCollect");
  game.Play(3);
  // Taken after the gift has been booked, so the 100 coins at the end are the video's alone.
  Money before = AtServer(far.server);
  far.middleman.only = NetworkConstant::ClaimFreeReward;
  far.middleman.harm = Middleman::Harm::Unheard;
  Watch(game, 1);
  game.Play(20);
  EXPECT_EQ(AtServer(far.server), before);
  auto leave = [] {
    LoginManager::Instance()->LogoutClicked();
    LoginScreen::Open();
  };
  game.In(leave);
  far.middleman.harm = Middleman::Harm::None;
  game.Tap("BtnGoogleLogins");
  game.Tap("Diego");
  // It has to be another player; otherwise the missing okayBtn below would prove nothing.
  EXPECT_NE(WhoIsAtHome(game), player);
  game.Play(5);
  EXPECT_FALSE(game.Shows("okayBtn")) << "it isn't theirs";
  game.In(leave);
  PlayAsGuest(game);
  // The guest comes back to the same account, and with it the unpaid claim finds its owner.
  EXPECT_EQ(WhoIsAtHome(game), player);
  game.Tap("okayBtn");
  before.coins += 100;
  EXPECT_EQ(AtServer(far.server), before);
}

TEST_F(FreeRewards, AVideoPaysAlsoWhoeverClosesTheGameBeforeTheServerHasHeardOfIt) {
  FarServer far;
  // Optional, so that emplace can end the first Driver, as when the game is closed, before it
  // starts the second with the same far.phone.
  std::optional<Driver> game(far.phone);
  Open(*game, far.server);
  Money before = AtServer(far.server);
  far.middleman.only = NetworkConstant::ClaimFreeReward;
  far.middleman.harm = Middleman::Harm::Unheard;
  Watch(*game, 1);
  // Closing the game counts only from here on: the claim has begun, but the server hasn't booked
  // it.
  game->Until([] { return OfPlayer<RewardVideos>().isClaiming; });
  game->Play(1);
  game.emplace(far.phone);
  far.middleman.harm = Middleman::Harm::None;
  game->Tap("okayBtn");
  before.coins += 100;
  EXPECT_EQ(AtServer(far.server), before);
  EXPECT_EQ(MoneyShown(*game), before);
}

TEST_F(FreeRewards, NobodyWatchesAVideoAgainWhileTheServerIsOutOfOrder) {
  FarServer far;
  Driver game(far.phone);
  Open(game, far.server);
  Money before = AtServer(far.server);
  far.middleman.only = NetworkConstant::ClaimFreeReward;
  far.middleman.harm = Middleman::Harm::Fails;
  Watch(game, 1);
  game.Until([&] { return game.Shows("AdPage(Clone)"); });
  // The ad page has to have come and gone, or its absence after the second tap would say nothing
  // about a second video.
  game.Until([&] { return !game.Shows("AdPage(Clone)"); });
  game.Play(3);
  far.middleman.harm = Middleman::Harm::None;
  // This tap repeats the claim alone: no ad page opens, the tick comes, and the 100 coins are
  // booked once.
  game.Tap("video1/btnCollect");
  game.Play(0.5);
  EXPECT_FALSE(game.Shows("AdPage(Clone)"));
  EXPECT_TRUE(game.Until([&] { return game.Shows("video1/CollectTickMarkObj"); }));
  game.Play(5);
  before.coins += 100;
  EXPECT_EQ(AtServer(far.server), before);
  EXPECT_EQ(MoneyShown(game), before);
}

TEST_F(FreeRewards, WhoLacksCoinsIsLedToThem) {
  Driver game({.loop = &loop});
  Open(game, game.Server());
  game.Back();
  game.Play(1);
  game.In([] { InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins); });
  game.Tap("toVideos");
  EXPECT_TRUE(game.Until([&] { return game.Shows("gift/btnCollect"); }));
}

// The phone thinks that it is last month.
TEST_F(FreeRewards, CountByTheServersClock) {
  Driver game({.loop = &loop, .clockAhead = 31 * kDay});
  Open(game, game.Server());
  game.Tap("gift/btnCollect");
  game.Play(6);
  EXPECT_TRUE(game.Text("collectedText").starts_with("07h:59m:"));
  game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
  game.Tap("btnFreeSpin");
  game.Play(12);
  // A free spin comes every four hours, so after twelve seconds 3 hours and 59 minutes remain. If
  // the phone's own clock were used, the month between the clocks would show in the timer.
  EXPECT_TRUE(game.Text("Text_NextSpinTimer").starts_with("03h:59m:"));
}

}  // namespace
