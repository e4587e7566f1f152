/*
 * Plays the weekly league through the real screens, with each test moving the loop's clock to the
 * moment it needs. Bricks are entered straight into the server's books instead of being won in
 * matches. The game then has to find out by itself, when the ranking or the profile is opened,
 * what the season has brought. The checks compare three places that must agree: the screen, the
 * player held by the game and the account at the server.
 */
#include "account/LoginManager.h"
#include "base/Milliseconds.h"
#include "engine/Device.h"
#include "engine/ui/Text.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/LeagueManager.h"
#include "server/Leagues.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/TakeReward.h"

namespace {

using Milliseconds::kHour, Milliseconds::kWeek;
// Midnight UTC in milliseconds, so whole multiples of kWeek added to it fall on a Monday again.
constexpr int64_t kMonday = 1704067200'000;  // 2024-01-01

struct League : testing::Test {
  League() {
    id = NewPlayer(game);
    // Well inside a season. As the tests below use it, results come out an hour before the week
    // ends and the next season opens at Monday midnight.
    game.TheLoop().SetUtc(kMonday + kHour);
  }
  // What matches have brought the player, as the server counts it.
  void Win(int bricks, int level = kLeagueLevel) {
    auto& server = game.Server();
    // The level is saved before the bricks are counted, and both happen in one transaction, so the
    // server never holds one without the other.
    server.InTransaction([&] {
      auto player = *server.players.Find(id);
      player.profile.level = level;
      server.players.Save(player);
      Leagues(server, player).Count(bricks);
    });
    // The game isn't told of what was written at the server, so it gets the same level by hand.
    game.In([&] { ThePlayer().level = level; });
  }
  // Returns a copy as of now; ask again after anything that may have changed the account. The
  // player must exist.
  PlayerAccount AtServer() { return *game.Server().players.Find(id); }
  Driver game;
  std::string id;
};

// Goes through three stages: too low a level, the level without any bricks, and 12 bricks, which
// are enough for a place on the board.
TEST_F(League, TheRankingShowsWhatFitsThePlayer) {
  game.Tap("ranking");
  EXPECT_TRUE(game.Until([&] { return game.Shows("ReachLevel5Panel"); }));
  game.Tap("home");
  Win(0);
  game.Tap("ranking");
  game.Tap("playNowBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("OnlineMultiplayerLobbyScreen"); }));
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("playNowPanel"); }));
  game.Tap("home");
  Win(12);
  game.Tap("ranking");
  EXPECT_TRUE(game.Until([&] { return game.Shows("LeaderboardScreen"); }));
  EXPECT_EQ(game.In([&] { return game.Find("own")->FindBelow("playerEarningText")->Get<::Text>()->Shown(); }),
            "12");
  game.Tap("infoBtn");
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("LeaderboardScreen"); }));
  game.Tap("rewardsBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("rewardsContent"); }));
}

TEST_F(League, WhatASeasonHasBroughtIsSeenOnceWhateverHappensToTheClaim) {
  enum Trouble { None, NoConnection, AnswerLost };
  int64_t week = kMonday;
  // Counts the seasons already rewarded. Each one raises the prize: 1000 coins and 10 gems, then
  // 1200 and 12, then 1400 and 14.
  int badge = 0;
  for (Trouble trouble : {None, NoConnection, AnswerLost}) {
    game.TheLoop().SetUtc(week += kWeek);
    Win(9000);
    auto before = AtServer().profile;
    // The account was read before this moment, so the difference found later is the prize alone.
    game.TheLoop().SetUtc(week + kWeek - kHour);
    game.Tap("ranking");
    ASSERT_TRUE(game.Until([&] { return game.Shows("congratulationsScreen"); }));
    if (trouble == NoConnection) {
      // The first tap comes to nothing: the game stops waiting within 12 seconds and adds no
      // coins. The tap further down then has to work on the same screen.
      game.StopServer();
      game.Tap("okBtn");
      game.Play(12);
      EXPECT_FALSE(game.Shows("waiting"));
      EXPECT_EQ(game.In([] { return int64_t(ThePlayer().coins); }), before.coins);
      game.StartServer();
      ASSERT_TRUE(game.Until([] { return InternetReachability::Instance()->IsLive(); }));
    }
    // The server books the claim as if the game had asked and never heard back. The tap that
    // follows finds nothing unclaimed, yet must bring the player the same prize.
    if (trouble == AnswerLost)
      game.Server().InTransaction([&] {
        auto player = AtServer();
        std::vector<std::string> ids;
        for (auto& reward : Leagues(game.Server(), player).Unclaimed()) ids.push_back(reward.id);
        Leagues(game.Server(), player).Claim(ids);
      });
    game.Tap("okBtn");
    TakeWhatIsInIt(game);
    EXPECT_TRUE(game.Until([&] { return game.Shows("ResultScreen"); }));
    auto after = AtServer();
    EXPECT_EQ(after.profile.coins, before.coins + 1000 + 200 * badge);
    // The badge goes up only after both sums are checked, so this line has to stay below the one
    // for the coins.
    EXPECT_EQ(after.profile.gems, before.gems + 10 + 2 * badge++);
    EXPECT_TRUE(game.Until([&] { return ThePlayer().coins == after.profile.coins; }));
    EXPECT_EQ(game.In([] { return int64_t(ThePlayer().gems); }), after.profile.gems);
    game.Tap("home");
    game.Tap("ranking");
    game.Play(1);
    EXPECT_TRUE(game.Shows("ResultScreen")) << "nothing comes twice";
    game.Tap("home");
  }
  auto player = AtServer();
  // Six bookings belong to the three seasons; a claim that counted twice would push the number up.
  EXPECT_EQ(game.Server().players.TimesBooked(player, "league"), 6);
}

// The other installation stands for a game that was killed right after the tap.
TEST_F(League, APrizeIsThereAndNotShownAgainAfterARestart) {
  Win(9000);
  int64_t coins = AtServer().profile.coins;
  game.TheLoop().SetUtc(kMonday + kWeek - kHour);
  game.Tap("ranking");
  game.Tap("okBtn");
  // Writes down what the game remembers at the moment of the tap, since it gets no chance to do so
  // later.
  game.In([] { Of<Device>().SavePreferences(); });
  game.StopServer();
  // Works on the same data with a server of its own, which is why the first server has to be
  // stopped before.
  Driver again({.data = game.Data(), .loop = &game.TheLoop()});
  again.Until([&] { return again.Shows("MainMenuScreen") && ThePlayer().coins == coins + 1000; });
  again.Tap("ranking");
  EXPECT_TRUE(again.Until([&] { return again.Shows("ResultScreen"); }));
  again.Play(3);
  EXPECT_EQ(MoneyShown(again), MoneyAt(again.Server(), id));
}

TEST_F(League, ASeasonEndsUnderTheEyesOfThePlayer) {
  Win(1);
  // Five seconds before the results, so the board is seen first and has to give way without a tap.
  game.TheLoop().SetUtc(kMonday + kWeek - kHour - 5000);
  game.Tap("ranking");
  ASSERT_TRUE(game.Until([&] { return game.Shows("LeaderboardScreen"); }));
  EXPECT_TRUE(game.Until([&] { return game.Shows("ResultScreen"); }));
  EXPECT_EQ(game.Text("leagueZoneText"), "DEMOTEZONE");
  // Now five seconds before the next season, so the button to go on appears while the results are
  // open.
  game.TheLoop().SetUtc(kMonday + kWeek - 5000);
  game.Tap("home");
  game.Tap("ranking");
  game.Tap("continueBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("LeaderboardScreen"); }));
}

TEST_F(League, WhoeverOnlyLooksInForAWeekKeepsTheirBadge) {
  Win(9000);
  // The first step closes the season with 9000 bricks, the second one without any; the badge of
  // the first has to outlast it.
  for (int week : {1, 2}) {
    game.TheLoop().SetUtc(kMonday + week * kWeek + kHour);
    game.In([] {  // as at each start
      LoginManager::Instance()->GetUserProfile();
      LoginManager::Instance()->onPlayer();
    });
    game.Play(5);
  }
  game.Tap("Btnprofile");
  EXPECT_EQ(game.Text("badgeName"), "Master");
}

TEST_F(League, TheStandingAtTheProfileGoesOnWithTheNextSeason) {
  Win(1);
  // The profile is opened before the season ends, so its timer has to change while the player
  // looks at it.
  game.TheLoop().SetUtc(kMonday + kWeek - kHour - 5000);
  game.In([] { LeagueManager::Instance()->FetchPlayerLeagueDetails(); });
  game.Tap("Btnprofile");
  game.Tap("btnBadge");
  EXPECT_TRUE(game.Until([&] { return game.Text("NewSessionTimer").starts_with("The next season"); }));
}

}  // namespace
