/*
 * Checks the calendar that greets a player on each new day. The server books the day's reward
 * before the tap, while the game holds the amount back until it is collected, so for a while the
 * two sides differ by exactly that much. Most checks therefore compare the money shown with the
 * money at the server: less before the tap, equal after it. Days pass by moving the driven clock,
 * and lost messages, early exits and a second phone must neither double a reward nor lose it.
 */
#include <gtest/gtest.h>

#include "account/LoginCalendar.h"
#include "account/SocialSignIn.h"
#include "app/AbbrevationUtility.h"
#include "app/OfPlayer.h"
#include "base/Milliseconds.h"
#include "net/PlayerProfile.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/TakeReward.h"
#include "tutorial/Guide.h"

namespace {

using Milliseconds::kDay;

TEST(LoginRewards, TenLoginsBringWhatTheCalendarShowsAlsoToWhoeverLeavesTooEarlyOrMissesDays) {
  Installation phone;
  Loop loop{Loop::Time::Driven};
  Start start{.data = phone.data, .loop = &loop, .loginRewards = true};
  std::string id;
  int day = 0;
  // Days are counted by logins and not by dates: the gaps of 2 and 9 days neither skip a reward
  // nor start the calendar again.
  for (int away : {1, 1, 1, 2, 1, 1, 9, 1, 1, 1}) {  // until the next time
    SCOPED_TRACE(++day);
    bool isKilled = day == 4;  // right after the tap
    auto begin = [&](Driver& game) {
      // On the first day the game is opened twice, and only the first time is there no player yet.
      if (day == 1 && id.empty())
        id = NewPlayer(game);
      else
        game.Until([&] { return game.Shows("MainMenuScreen"); });
    };
    auto agree = [&](Driver& game) {
      return game.Until([&] { return MoneyShown(game) == MoneyAt(game.Server(), id); });
    };
    {
      Driver game(start);
      begin(game);
      ASSERT_TRUE(game.Until([&] { return game.Shows("DailyLogin(Clone)"); }));
      EXPECT_EQ(game.Text("DailyLogin(Clone)/panel/ribbon/title"), day == 1 ? "Welcome!" : "Welcome back!");
      int64_t held = game.In([] { return OfPlayer<LoginCalendar>().currentLoginReward->Reward.Coins; });
      // What the player sees plus what is held back is what the server has already booked.
      EXPECT_EQ(game.In([] { return ThePlayer().coins; }) + held,
                game.Server().players.Find(id)->profile.coins);
      // Nor do they see them go.
      EXPECT_EQ(game.Text("coinsObj"),
                AbbrevationUtility::AbbreviateNumber(game.In([] { return ThePlayer().coins; })));
      game.Tap("btnCollect");
      if (!isKilled) {
        // Within ten logins the chest comes on days 3, 7 and 10, and the dice that are lent come
        // on days 2 and 9. Both open something above the calendar that has to be dealt with before
        // it can close.
        bool hasChest = day % 7 == 3 || day == 7;
        if (hasChest) TakeWhatIsInIt(game);
        if (day % 7 == 2) game.Tap("LimitedTimeDiceUnlockPopUp(Clone)/panel/closeBtn");
        EXPECT_TRUE(game.Until([&] { return !game.Shows("DailyLogin(Clone)"); }));
        EXPECT_TRUE(agree(game));
      }
    }
    // Opens the same data later on the same day. For day 4 this is the first chance to see that
    // the reward has arrived.
    Driver again(start);
    begin(again);
    again.Play(3);
    EXPECT_FALSE(again.Shows("DailyLogin(Clone)"));
    EXPECT_TRUE(agree(again));
    auto& database = again.Server().database;
    // The books have to add up to what the players own; a reward credited without an entry, or
    // entered without credit, would show here.
    EXPECT_EQ(database.Ask("SELECT sum(coins), sum(gems), sum(bricks), sum(energies) FROM ledger"),
              database.Ask("SELECT sum(coins), sum(gems), sum(bricks), sum(energies) FROM players"));
    EXPECT_EQ(database.Ask("SELECT count(*) FROM ledger WHERE reason = 'daily login'")[0][0].Int(), day);
    loop.SetUtc(loop.UtcMilliseconds() + away * kDay);
  }
}

TEST(LoginRewards, ArentSeenBeforeTheyAreCollectedHoweverSlowTheConnection) {
  FarServer far(/*loginRewards=*/true);
  // The driver lives for this one statement, so the account exists and the game is closed again
  // before the line becomes slow.
  std::string player = NewPlayer(*std::make_unique<Driver>(far.phone));
  far.middleman.delay = 0.5;
  Driver game(far.phone);
  EXPECT_EQ(WhoIsAtHome(game), player);
  // Looked at before the calendar has opened, when the full sum could slip through.
  EXPECT_LT(MoneyShown(game).coins, MoneyAt(far.server, player).coins);
  EXPECT_TRUE(game.Until([&] { return game.Shows("DailyLogin(Clone)"); }));
}

TEST(LoginRewards, ANewcomersFirstOneWaitsUnseenInTheCity) {
  // Starts at the very beginning of the tutorial, so the calendar has to wait until the player is
  // led through the city.
  Driver game({.loginRewards = true, .firstLevel = 0});
  std::string player = NewPlayer(game);
  game.Tap("DontShowLudobtn");
  game.Tap("collectRewardBtn");
  // The greeting's button comes first while it is there; otherwise it is whatever the guide points
  // at.
  auto target = [&] {
    if (auto greeting = game.Find("IntroduceCity(Clone)/panel/okButton")) return Ref<SceneObject>(greeting);
    return game.In([] { return Guide::Instance()->Target(); });
  };
  // Follows the guide step by step until the game knows of the day's reward. It fails if the guide
  // has nothing left to point at.
  while (!game.In([] { return OfPlayer<LoginCalendar>().DailyFreshLogin; })) {
    ASSERT_TRUE(game.Until([&] { return bool(target()); }));
    game.Tap(*target());
    game.Play(3);
  }
  game.Play(5);
  int64_t held = game.In([] { return OfPlayer<LoginCalendar>().currentLoginReward->Reward.Coins; });
  EXPECT_EQ(MoneyShown(game).coins + held, MoneyAt(game.Server(), player).coins);
}

// The day's reward is the account's, whichever phone it is collected on.
TEST(LoginRewards, TwoPhonesOfOneAccountBringOneRewardADay) {
  Loop loop{Loop::Time::Driven};
  Driver first({.loop = &loop, .loginRewards = true});
  std::string player = NewPlayer(first);
  auto signIn = [](Driver& game) {
    game.In([] { SocialSignIn::With(ELoginType::FACEBOOK)->Login(); });
    game.Tap("Amira");
  };
  auto agree = [&](Driver& game) {
    return game.Until(
        [&] { return ThePlayer().coins == first.Server().players.Find(player)->profile.coins; });
  };
  first.Tap("btnCollect");
  first.Play(6);
  signIn(first);
  // Has to be closed before the sums are compared, as signing in brings money as well.
  first.Tap("Btn_Ok");  // the reward for it
  EXPECT_TRUE(agree(first));
  loop.SetUtc(loop.UtcMilliseconds() + kDay);

  // The next day the other phone is faster.
  Driver second({.servers = first.ServersFile(), .loop = &loop});
  NewPlayer(second);
  second.Play(3);
  // The second phone starts with a guest, whose own calendar may lie over the menu and has nothing
  // to do with the account's.
  if (second.Shows("DailyLogin(Clone)")) second.Tap("btnCollect");  // of the guest who is left behind
  second.Play(6);
  signIn(second);
  second.Tap("Btn_Continue");
  // Waits for the account as well as the button, because the guest's calendar has the same one.
  EXPECT_TRUE(second.Until([&] { return ThePlayer().UserId() == player && second.Shows("btnCollect"); }));
  second.Tap("btnCollect");
  EXPECT_TRUE(agree(second));
  first.Tap("Btn_Continue");  // and takes over
  first.Play(10);
  EXPECT_FALSE(first.Shows("DailyLogin(Clone)"));
  EXPECT_TRUE(agree(first));
  // One entry for each of the two days, although both phones were open on the second.
  EXPECT_EQ(first.Server().players.TimesBooked(*first.Server().players.Find(player), "daily login"), 2);
}

// Whoever has closed the game before the tap finds it again; whoever is at home at midnight needn't leave.
TEST(LoginRewards, WaitUntilTheyAreCollectedAndComeWithTheDay) {
  Installation phone;
  Loop loop{Loop::Time::Driven};
  // The division drops the part of the day that has passed, and half a minute is taken off the
  // midnight that remains: 15:20 becomes 23:59:30 of the day before.
  loop.SetUtc(loop.UtcMilliseconds() / kDay * kDay - 30 * Milliseconds::kSecond);  // before midnight
  Start start{.data = phone.data, .loop = &loop, .loginRewards = true};
  std::string id;
  {
    Driver game(start);
    id = NewPlayer(game);
    // Seen but not collected; the game closes with the block, and the next start has to offer it
    // again.
    EXPECT_TRUE(game.Until([&] { return game.Shows("DailyLogin(Clone)"); }));
  }
  Driver game(start);
  Money before{.coins = 2000, .gems = 50, .energies = 5};
  // The second day comes while the game stays open, only because the clock runs past midnight.
  for (int day : {1, 2}) {
    EXPECT_TRUE(game.Until([&] { return game.Shows("btnCollect"); }));
    EXPECT_EQ(MoneyShown(game), before) << "what is still to be collected isn't seen";
    game.Tap("btnCollect");
    if (day == 2) {
      // An invitation comes in between on the second day. After it has been closed, the calendar
      // still has to be brought to its end.
      game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::GAMEINVITE); });
      game.Play(5);
      game.Tap("GameChallengeNotification(Clone)/panel/closeBtn");
      game.Tap("inventoryBtn");  // to the dice that are lent
    }
    EXPECT_TRUE(game.Until([&] { return !game.Shows("DailyLogin(Clone)"); }));
    EXPECT_TRUE(game.Until([&] { return MoneyShown(game) == MoneyAt(game.Server(), id); }));
    before = MoneyShown(game);
    auto& players = game.Server().players;
    EXPECT_EQ(players.TimesBooked(*players.Find(id), "daily login"), day);
  }
}

TEST(LoginRewards, ComeLaterWhenTheQuestionForThemGetsLost) {
  FarServer far(/*loginRewards=*/true);
  // Set before the game starts, so its first day is the one that is about to end.
  far.loop.SetUtc(far.loop.UtcMilliseconds() / kDay * kDay - 30 * Milliseconds::kSecond);
  Driver game(far.phone);
  NewPlayer(game);
  game.Tap("btnCollect");
  game.Play(5);
  far.middleman.only = NetworkConstant::updateFtueFlag;
  // Only this one request is lost, so the connection looks sound while the question about the new
  // day gets no answer.
  far.middleman.harm = Middleman::Harm::Unheard;
  // Goes past midnight with time to spare. Nothing may appear yet, and the question has to be
  // asked again once it can be heard.
  game.Play(45);
  EXPECT_FALSE(game.Shows("DailyLogin(Clone)"));
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([&] { return game.Shows("DailyLogin(Clone)"); }));
}

TEST(LoginRewards, WhatWasCollectedWithoutAConnectionIsntOfferedAgain) {
  FarServer far(/*loginRewards=*/true);
  {
    Driver game(far.phone);
    NewPlayer(game);
    // Loses the message that tells of the collecting, while everything else gets through.
    far.middleman.only = NetworkConstant::updateProfile;
    far.middleman.harm = Middleman::Harm::Unheard;
    game.Tap("btnCollect");
    game.Play(25);
    far.middleman.harm = Middleman::Harm::None;
    // Time for the game to send it once more before it is closed.
    game.Play(15);
  }
  Driver game(far.phone);
  WhoIsAtHome(game);
  game.Play(5);
  EXPECT_FALSE(game.Shows("btnCollect"));
}

// A newcomer's first calendar, open half a minute before the next day.
struct CalendarAtMidnight : testing::Test {
  CalendarAtMidnight() {
    EXPECT_TRUE(game.Until([&] { return game.Shows("DailyLogin(Clone)"); }));
  }
  // Runs while the driver is being constructed, so it may use the loop but neither the game nor
  // the id.
  Start BeforeMidnight() {
    loop.SetUtc(loop.UtcMilliseconds() / kDay * kDay - 30 * Milliseconds::kSecond);
    return {.loop = &loop, .loginRewards = true};
  }
  // The second day's, with dice that are lent.
  void CollectNext() {
    game.Tap("btnCollect");
    game.Tap("LimitedTimeDiceUnlockPopUp(Clone)/panel/closeBtn");
    EXPECT_TRUE(game.Until([&] { return !game.Shows("DailyLogin(Clone)"); }));
    EXPECT_EQ(MoneyShown(game), MoneyAt(game.Server(), id));
  }

  // The order of these three matters: the loop is needed to start the game, and the game to make
  // the player.
  Loop loop{Loop::Time::Driven};
  Driver game{BeforeMidnight()};
  std::string id = NewPlayer(game);
};

TEST_F(CalendarAtMidnight, MakesRoomForTheNewDays) {
  game.Play(45);
  ASSERT_EQ(game.Text("DailyLogin(Clone)/panel/ribbon/title"), "Welcome back!");
  // 2000 to begin with and 100 from the first day, which is credited without a tap when its
  // calendar gives way.
  EXPECT_EQ(MoneyShown(game).coins, 2100);
  CollectNext();
}

TEST_F(CalendarAtMidnight, GoesOnWithTheNextWhenOneIsBeingCollected) {
  // Takes off the time the setup has used, so the tap comes at 34.5 on the loop's clock in any
  // case.
  game.Play(34.5 - loop.Now());
  game.Tap("btnCollect");
  // The new day's calendar has to follow the one just collected and not be closed along with it.
  game.Play(4);
  CollectNext();
}

}  // namespace
