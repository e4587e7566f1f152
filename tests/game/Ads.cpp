/*
 * Runs the game with networks whose answers are scripted, and checks both what the screen shows
 * and which outcomes the asker of an ad is told. A test sets how the networks behave, asks for an
 * ad, lets game time pass and then looks at the collected outcomes. Work on the game's objects
 * goes in as lambdas through game.In, and time moves on between those calls. The consent test uses
 * no fixture and starts the game twice on the same data.
 */
#include <gtest/gtest.h>

#include "ads/facade/AdsManager.h"
#include "ads/mediation/AdController.h"
#include "ads/mediation/AdHandler.h"
#include "ads/networks/AdmobHandler.h"
#include "app/ConfigLoader.h"
#include "net/PlayerProfile.h"
#include "phone/AdConsent.h"
#include "phone/AdPages.h"
#include "start/AppManager.h"
#include "tests/driver/NewPlayer.h"

namespace {

// A game without a server, whose ad networks behave as told.
struct Ads : testing::Test {
  Driver game{{.open = "Menu"}};
  std::vector<AdStatus> outcomes;

  void SetUp() override {
    ASSERT_TRUE(game.Until([] { return AppManager::Instance()->isAppLoaded; }));
  }
  void Behave(const char* words) {
    // The manners are set before the reset, so that whatever is loaded after it already follows
    // them.
    ASSERT_TRUE(game.In([&] { return Of<AdNetworks>().Behave(words); }));
    game.In([] { AdController::Instance()->ResetAllAds(); });
  }
  HandlerOf<AdStatus> Remember() {
    // The callback keeps a pointer to this fixture and adds to its outcomes, so it may run only
    // while the fixture exists.
    return {AdsManager::Instance().get(), [this](AdStatus outcome) { outcomes.push_back(outcome); }};
  }
  void Watch() {
    game.In([&] { AdsManager::Instance()->Show_RewardedVideo(Remember()); });
  }
  void ShowPage() {
    game.In([&] { AdsManager::Instance()->Show_InterstitialAd(Remember()); });
  }
  bool Has(AdType type) {
    return game.In([&] { return AdController::Instance()->IsAdAvailable(type); });
  }
  Rect Safe() {
    return game.In([] { return Of<Stage>().SafeArea(); });
  }
};

TEST_F(Ads, AVideoHasOneOutcomeWhateverTheNetworkDoes) {
  const std::pair<const char*, AdStatus> cases[] = {
      {"", AdStatus::REWARDED},
      {"late,reward", AdStatus::REWARDED},
      {"muddled,reward", AdStatus::REWARDED},
      {"closed", AdStatus::CLOSED},
      {"muddled,closed", AdStatus::CLOSED},
      {"broken", AdStatus::FAILED_TO_SHOW},
  };
  for (auto& [words, outcome] : cases) {
    outcomes.clear();
    Behave(words);
    Watch();
    // Waiting ends with the first outcome. Playing on for 3 gives a second one time to arrive, and
    // the comparison of the whole vector would then fail.
    game.Until([&] { return !outcomes.empty(); });
    game.Play(3);
    EXPECT_EQ(outcomes, std::vector{outcome}) << words;
    EXPECT_FALSE(game.Shows("AdPage(Clone)")) << words;
    EXPECT_FALSE(game.Shows("loader")) << words;
  }
}

TEST_F(Ads, WhoLeavesAVideoIsAskedAndGoesWithoutTheReward) {
  Watch();
  game.Until([&] { return game.Shows("AdPage(Clone)"); });
  game.Play(2);
  // Back only brings up the question. Staying reports nothing, and closing afterwards asks again
  // before CLOSED is told.
  game.Back();
  game.Tap("btnStay");
  EXPECT_TRUE(outcomes.empty());
  game.Tap("btnClose");
  game.Tap("btnLeave");
  game.Play(1);
  EXPECT_EQ(outcomes, std::vector{AdStatus::CLOSED});
}

TEST_F(Ads, ThePlayerCanTryAgainOrGoBackWhenNoVideoComes) {
  Behave("empty");
  Watch();
  game.Play(5.4);
  EXPECT_EQ(game.Text("rewardAdLoaderText"), "50%");
  game.Back();
  EXPECT_TRUE(game.Shows("loader")) << "it still waits";
  // Trying again starts the progress over, from 50% to 0%, without an outcome of its own: after
  // closing, the list holds just the one LOADING_TIMEOUT.
  game.Tap("rewardAdRetryButton");
  EXPECT_EQ(game.Text("rewardAdLoaderText"), "0%");
  game.Tap("rewardAdCloseButton");
  EXPECT_FALSE(game.Shows("loader"));
  EXPECT_EQ(outcomes, std::vector{AdStatus::LOADING_TIMEOUT});

  Behave("forbidden");
  Watch();
  EXPECT_TRUE(game.Shows("rewardAdCloseButton")) << "there is nothing to wait for";
}

TEST_F(Ads, ABannerTakesItsRoomFromTheScreenAndGivesItBack) {
  game.In([] { Of<Stage>().SetHidden(90, 20); });
  Rect before = Safe();
  game.In([] { AdsManager::Instance()->Request_Banner(); });
  game.Until([&] { return Has(AdType::BANNER); });
  game.In([] { AdsManager::Instance()->ShowBanner(Placements_BannerAd::InGame); });
  game.Play(0.1);
  // The strip takes 150 from the low end of y, while the 90 hidden at the other end stay outside
  // the safe area.
  EXPECT_EQ(Safe().y, before.y + 150);
  float screen = game.In([] { return Of<Stage>().ScreenSize().y; });
  EXPECT_EQ(screen - Safe().y - Safe().h, 90) << "the notch stays hidden";

  game.In([] { Of<Stage>().Pause(true); });
  game.Play(600);
  game.In([] { Of<Stage>().Pause(false); });
  game.Play(1);
  EXPECT_TRUE(game.Shows("AdStrip(Clone)")) << "also for who comes back after long";

  game.In([] { ThePlayer().noAds = 1; });
  game.Play(0.1);
  EXPECT_EQ(Safe(), before) << "who buys the game free of ads is rid of it at once";
  game.In([] { AdsManager::Instance()->ShowBanner(Placements_BannerAd::InGame); });
  game.Play(0.1);
  EXPECT_EQ(Safe(), before) << "and sees none any more";
}

TEST_F(Ads, TheSecondNetworkStandsInUntilTheFirstHasAnAd) {
  // Only the first network runs dry, so the banner that becomes available has to come from the
  // other one.
  game.In([] { Of<AdNetworks>().first.manners = {AdManner::empty}; });
  game.In([] { AdController::Instance()->ResetAllAds(); });
  game.Until([&] { return Has(AdType::BANNER); });
  game.In([] { AdsManager::Instance()->ShowBanner(Placements_BannerAd::InGame); });
  auto first = [&] { return Of<Stage>().Find<AdmobHandler>(); };
  auto isPreferred = [&] { return first()->IsBannerVisible(AdType::BANNER, AdHandlerPlacements::AdmobHigh); };
  EXPECT_FALSE(game.In(isPreferred));
  game.In([] { Of<AdNetworks>().first.manners = {}; });
  // Two intervals and 1 more leave room for a full interval wherever the timer stands now: an
  // interval of 30 would give 61.
  game.Play(2 * game.In([] { return ConfigLoader::Instance()->gameConfig.ad.banner_switch_interval; }) + 1);
  EXPECT_TRUE(game.In(isPreferred));
  EXPECT_EQ(game.In([] { return Of<Stage>().All<AdStrip>().size(); }), 1u);
}

TEST_F(Ads, BetweenTwoPagesPlayersHaveTheirPeace) {
  Behave("closed");
  game.Until([&] { return Has(AdType::INTERSTITIAL); });
  ShowPage();
  game.Play(5);
  EXPECT_EQ(outcomes.size(), 1u);
  // Asked too soon, the callback stays silent, so the count remains 1 instead of gaining a
  // failure.
  ShowPage();
  game.Play(5);
  EXPECT_EQ(outcomes.size(), 1u);
  int delay = game.In([] { return ConfigLoader::Instance()->gameConfig.ad.int_adtoad_delay; });
  game.Play(delay);
  ShowPage();
  game.Play(5);
  EXPECT_EQ(outcomes.size(), 2u);

  // The time played since the last page comes to 5 + (delay - 25) + 90, which is delay + 70 even
  // without the pause. So it is the long absence that holds the page back; 90 + 5 + 5 = 100 after
  // the return, one is shown again.
  game.Play(delay - 25);
  game.In([] { Of<Stage>().Pause(true); });
  game.Play(100);
  game.In([] { Of<Stage>().Pause(false); });
  game.Play(90);
  ShowPage();
  game.Play(5);
  EXPECT_EQ(outcomes.size(), 2u) << "who was away for long comes back to the game, not to an ad";
  game.Play(5);
  ShowPage();
  game.Play(5);
  EXPECT_EQ(outcomes.size(), 3u);
}

TEST_F(Ads, ANetworkThatNeverAnswersIsAskedAgain) {
  Behave("silent");
  game.Play(1);
  // Goes to the networks directly, because the fixture's Behave would also reset the ads while the
  // request is still unanswered.
  game.In([] { Of<AdNetworks>().Behave(""); });
  auto ask = [] { return AdController::Instance()->LoadAd(AdType::VIDEO); };
  EXPECT_FALSE(game.In(ask)) << "the answer may still come";
  // LoadAd returns false while a request is pending; once these 60 have passed, it asks anew and
  // returns true.
  game.Play(60);
  EXPECT_TRUE(game.In(ask));
  game.Play(1);
  EXPECT_TRUE(Has(AdType::VIDEO));
}

TEST_F(Ads, TheStartWaitsForItsBannerOnlyWhenThereIsToBeOne) {
  auto start = [] { return AdController::Instance()->ShowSplashBanner(); };
  EXPECT_FALSE(game.In(start).IsRunning());
  game.In([] { ConfigLoader::Instance()->gameConfig.ad.show_splash_banner = 1; });
  Routine waiting = game.In(start);
  game.Play(2);
  EXPECT_TRUE(game.Shows("AdStrip(Clone)"));
  game.Play(4);
  EXPECT_FALSE(waiting.IsRunning());

  Behave("silent");
  // With no answer the routine still runs after 3 and has ended after 4, so its limit lies between
  // them.
  waiting = game.In(start);
  game.Play(3);
  EXPECT_TRUE(waiting.IsRunning());
  game.Play(1);
  EXPECT_FALSE(waiting.IsRunning()) << "it doesn't wait for ever";
}

TEST(AdConsent, IsAskedOnceAfterTheLanguageAndBeforeAnyAd) {
  Driver game;
  game.In([] { Of<AdConsent>().answer = ConsentAnswer::None; });
  game.Until([&] { return game.Shows("confirmBtn"); });
  game.Play(2);
  EXPECT_FALSE(game.Shows("btnGeneral")) << "not before the language is known";
  NewPlayer(game);
  game.Play(3);
  auto hasVideo = [] { return AdController::Instance()->IsAdAvailable(AdType::VIDEO); };
  EXPECT_FALSE(game.In(hasVideo));
  // Back must not count as an answer: the question has to be there still for the next tap.
  game.Back();
  game.Tap("btnPersonal");
  EXPECT_TRUE(game.Until(hasVideo));
  EXPECT_TRUE(game.In([] { return AdController::Instance()->canShowPrivacyOptionsBtn; }));
  game.In([] { Of<Device>().SavePreferences(); });

  // The second game shares the data folder, servers and loop of the first, which is why the
  // preferences are saved before it starts.
  Driver again({.data = game.Data(), .servers = game.ServersFile(), .loop = &game.TheLoop()});
  again.Until([&] { return again.Shows("MainMenuScreen"); });
  again.Play(2);
  EXPECT_FALSE(again.Shows("btnGeneral"));
  auto allowsPersonal = [] { return Of<AdConsent>().AllowsPersonal(); };
  EXPECT_TRUE(again.In(allowsPersonal));
  again.In([] { AdController::Instance()->onClickPrivacyOptions(); });
  again.Play(1);  // who has just come there hasn't read it
  again.Tap("btnGeneral");
  EXPECT_FALSE(again.In(allowsPersonal));
  EXPECT_TRUE(again.Until(hasVideo)) << "who refuses still gets ads";
}

}  // namespace
