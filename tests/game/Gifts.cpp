/*
 * Puts gifts on the server's account, lets the game find them and compares the coins both sides
 * count. The fixtures share one body of helpers and differ in the way to the server: direct, or
 * through a middleman who can delay answers. A gift is usually on the account before the player
 * has seen it, so the game shows the old sum until it is collected, and only then must both agree.
 * Other tests move the chest event's times around the server's clock and watch the home screen.
 */
#include <gtest/gtest.h>

#include "account/LoginCalendar.h"
#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "app/AppNotices.h"
#include "app/ConfigLoader.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Milliseconds.h"
#include "match/LevelUpScreen.h"
#include "match/PlayerJoinedData.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/KillChestManager.h"
#include "rewards/RewardRequests.h"
#include "rewards/RewardVideos.h"
#include "server/FreeCoins.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/TakeReward.h"

namespace {

// Only refers to a server and a game that the derived fixture owns. Both must exist before this
// base is constructed and outlive it, which is why the derived fixtures name their owner first.
struct WithGifts : testing::Test {
  WithGifts(GameServer& server, Driver& game) : server(server), game(game) {}
  void SetUp() override { id = NewPlayer(game); }
  // Hands out a copy. A change to it reaches the server only through Save or Book, and an older
  // copy knows nothing of what was booked since.
  PlayerAccount Account() { return *server.players.Find(id); }
  // The order matters: the profile is asked for first and given a second to arrive, because the
  // list of popups depends on what it says, such as the captures that fill the chest.
  void ComeHome() {
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(1);
    game.In([] { PopupOrderManager::Instance()->AddPopupsToList(); });
  }
  // Both sums are read anew on each try, so a payment still on its way on either side is waited
  // for.
  bool Agrees() {
    return game.Until([&] { return ThePlayer().coins == Account().profile.coins; });
  }
  void FillChest() {
    auto player = Account();
    player.profile.dailyKills = server.configuration.Values().killchest.maxkills;
    server.players.Save(player);
  }
  GameServer& server;
  Driver& game;
  std::string id;
};

struct Phone {
  Driver phone;
};
// Bases are constructed in the order they are listed, whatever the initialiser says. With Phone
// first, its driver is ready when WithGifts takes a reference to it.
struct Gifts : Phone, WithGifts {
  Gifts() : WithGifts(phone.Server(), phone) {}
};

// A phone whose answers get lost on their way.
struct FarPhone {
  // Must stand before the driver, which is built from it, and so is also destroyed after it.
  FarServer far;
  Driver phone{far.phone};
};
struct LostChest : FarPhone, WithGifts {
  LostChest() : WithGifts(far.server, phone) {}
};

TEST_F(Gifts, AFullChestOfCapturesOpensByItselfAndOnce) {
  int64_t coins = Account().profile.coins;
  FillChest();
  ComeHome();
  ShowAllCards(game);
  EXPECT_EQ(Account().profile.dailyKills, 0);
  EXPECT_GE(Account().profile.coins, coins + 200);
  EXPECT_LE(Account().profile.coins, coins + 500);
  // The server has already paid between 200 and 500 coins and set the captures to 0, but the game
  // still shows the old sum until the claim is tapped.
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins);
  game.Tap("claimBtn");
  EXPECT_TRUE(Agrees());
  ComeHome();
  game.Play(3);
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
}

TEST_F(Gifts, AFullChestThatCouldntBeOpenedBeforeOpensWithATap) {
  game.Play(3);
  FillChest();
  // Only the profile is fetched and no list of popups is made, so the chest is known to be full
  // but hasn't opened. The tap has to open it instead of explaining it.
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(1);
  game.Tap("chestBtn");
  EXPECT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
  EXPECT_FALSE(game.Shows("KillChestInfoScreen"));
}

TEST_F(Gifts, AChestThatAnotherPhoneHasOpenedIsForgotten) {
  game.Play(3);
  FillChest();
  game.In([] { LoginManager::Instance()->GetUserProfile(); });
  game.Play(1);
  auto player = Account();
  // Emptied on the server after the game has fetched the full count, so the game acts on stale
  // knowledge until its request is answered.
  player.profile.dailyKills = 0;
  game.Server().players.Save(player);
  game.In([] { PopupOrderManager::Instance()->AddPopupsToList(); });
  EXPECT_TRUE(game.Until([] { return ThePlayer().dailyKills == 0; }));
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  EXPECT_TRUE(game.In([] { return !PopupOrderManager::Instance()->Head(); }));
}

TEST_F(Gifts, TwoNewLevelsThatWaitAreCollectedTogether) {
  int64_t coins = Account().profile.coins;
  auto player = Account();
  // The server books both levels in one sum, 2 x 200 = 400, and the single popup has to name the
  // same sum. Until it is collected the game goes on showing the coins from before.
  server.players.Book(player, {.coins = 400}, "levels");
  game.In([] {
    levelUpReward reward;
    reward.value = 200;
    for (int level : {2, 3}) LevelUpScreen::Take(level, reward, false);
  });
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins);
  ComeHome();
  ASSERT_TRUE(game.Until([&] { return game.Text("RewardText") == "400"; }));
  game.Tap("btnCollect");
  EXPECT_TRUE(Agrees());
}

TEST_F(Gifts, ANewLevelIsRewardedAlsoWhileItsNewsIsSwitchedOff) {
  game.In([] {
    for (auto& entry : *ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder)
      if (entry.priority == POPUPORDER::LevelUp) entry.active = 0;
    LevelUpScreen::Take(2, {.value = 200}, true);
    PopupOrderManager::Instance()->AddPopupsToList();
  });
  game.Tap("btnCollect");
  EXPECT_TRUE(Agrees());
}

TEST_F(Gifts, AllComeAtOneVisitHoweverManyWait) {
  game.Play(3);
  FillChest();
  auto player = Account();
  // These 300 coins are the 200 of the level and the 100 of the login reward below, and the 25
  // gems belong to the other login reward. The 500 free coins are stored apart, as they are booked
  // only when claimed.
  server.players.Book(player, {.coins = 300, .gems = 25}, "rewards");
  server.players.Store(id, FreeCoins::kept, FreeCoins{500});
  game.In([] {
    Of<AppNotices>().PopupAfterUpdate = true;
    LevelUpScreen::Take(2, {.value = 200}, true);
    auto& calendar = OfPlayer<LoginCalendar>();
    calendar.currentLoginReward = LoginReward{.Day = 1, .Reward = {.Coins = 100}};
    calendar.days = {*calendar.currentLoginReward};
    calendar.DailyFreshLogin = true;
    OfPlayer<PlayerSession>().loginStreak.data.fbLoginReward = FbLoginReward{.Gems = 25, .IsFbReward = true};
    OfPlayer<RewardVideos>().freeRewardInfoData.data = 500;
  });
  ComeHome();
  game.Tap("laterBtn");
  // Two of the popups have a btnCollect, so the path says which is meant. The taps follow the
  // order in which the popups come up.
  game.Tap("DailyLogin(Clone)/panel/btnCollect");
  game.Tap("LevelUp(Clone)/panel/btnCollect");
  TakeWhatIsInIt(game);
  game.Tap("Btn_Ok");
  game.Tap("claimButton");
  EXPECT_TRUE(game.Until([] { return !PopupOrderManager::Instance()->Head(); }));
  EXPECT_EQ(MoneyShown(game), MoneyAt(server, id));

  // Where their popups are switched off, nothing waits for them.
  game.In([] {
    for (auto& entry : *ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder) entry.active = 0;
    // Held coins are left out of what the game shows until something lets them go. With every
    // popup inactive no tap can do it, so coming home has to.
    Of<Purse>().Hold(LoginCalendar::held, {.coins = 100});
  });
  ComeHome();
  EXPECT_TRUE(game.Until([&] { return MoneyShown(game) == MoneyAt(server, id); }));
}

// The game shows the countdown to the event's end, whatever the phone's clock says.
TEST(KillChest, ItsEventEndsByTheServersClock) {
  using Milliseconds::kDay, Milliseconds::kMinute;
  // The phone is three days behind. Counted by its own clock, an event that ends in two minutes
  // would seem to last three days more.
  Driver game({.clockAhead = -3 * kDay});
  NewPlayer(game);
  game.Play(3);
  auto begin = [&](int64_t start, int64_t end) {
    int64_t now = game.Server().Now();
    game.In([&] { ConfigLoader::Instance()->gameConfig.killchest.timer = {true, now + start, now + end}; });
    // Leaving for another screen and coming back makes the home screen appear anew with the
    // changed times.
    game.In([] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL); });
    game.Play(1);
    game.Back();
    game.Play(1);
  };
  begin(kMinute, kDay);
  EXPECT_TRUE(game.Shows("chestBtn"));
  EXPECT_FALSE(game.Shows("countDownTimeText")) << "it hasn't begun";
  begin(-kDay, 2 * kMinute);
  // About two of the 120 seconds have gone by, which leaves some 00:01:58. The prefix allows for
  // anything from 1:50 to 1:59.
  EXPECT_TRUE(game.Text("countDownTimeText").starts_with("00:01:5"));
  game.Play(120);
  EXPECT_FALSE(game.Shows("chestBtn"));
  game.In([] {
    // Even a count of 100 captures must not make a chest due once the event is over.
    ThePlayer().dailyKills = 100;
    EXPECT_FALSE(KillChestManager::IsDue());
  });
}

TEST(KillChest, IsGoneForWhoeverComesLongAfterItsEvent) {
  using Milliseconds::kDay;
  Driver game;
  NewPlayer(game);
  int64_t now = game.Server().Now();
  game.In([&] {
    ConfigLoader::Instance()->gameConfig.killchest.timer = {true, now - 5 * kDay, now - kDay};
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::SPIN_WHEEL);
  });
  game.Play(1);
  game.Back();
  game.Play(1);
  EXPECT_FALSE(game.Shows("chestBtn"));
}

TEST(KillChest, ItsEventShowsAlsoWhenTheLiveConnectionComesAfterTheHomeScreen) {
  Driver game;
  NewPlayer(game);
  game.Play(3);
  int64_t now = game.Server().Now();
  game.In([&] {
    ConfigLoader::Instance()->gameConfig.killchest.timer = {true, now, now + Milliseconds::kDay};
  });
  // The timer is changed while the home screen is already open, and nobody leaves it. Only the
  // connection's return is left to bring the countdown up.
  game.StopServer();
  game.Play(5);
  game.StartServer();
  EXPECT_TRUE(game.Until([&] { return game.Shows("countDownTimeText"); }));
}

TEST_F(LostChest, ItsRewardIsThePlayersAllTheSame) {
  int64_t coins = Account().profile.coins;
  FillChest();
  // Only the answers about the chest's reward are harmed, so the profile and the account's other
  // traffic arrive as usual.
  far.middleman.only = NetworkConstant::killReward;
  far.middleman.harm = Middleman::Harm::Late;
  ComeHome();
  game.Play(40);
  EXPECT_GT(Account().profile.coins, coins);
  // Nobody has tapped anything: the coins must reach the player even though the chest wasn't seen
  // to open.
  EXPECT_TRUE(Agrees());
  EXPECT_TRUE(game.In([] { return !PopupOrderManager::Instance()->Head(); })) << "other news come after it";
  far.middleman.harm = Middleman::Harm::None;
  coins = Account().profile.coins;
  ComeHome();
  game.Play(3);
  EXPECT_FALSE(game.Shows("ChestReveal(Clone)"));
  EXPECT_EQ(Account().profile.coins, coins);
}

TEST_F(LostChest, OpensOnceItIsAskedForAgain) {
  int64_t coins = Account().profile.coins;
  FillChest();
  far.middleman.only = NetworkConstant::killReward;
  far.middleman.harm = Middleman::Harm::Late;
  ComeHome();
  // Waits until the server has paid before the harm ends, so the request that paid was made while
  // answers came late.
  ASSERT_TRUE(game.Until([&] { return Account().profile.coins > coins; }));
  far.middleman.harm = Middleman::Harm::None;
  EXPECT_TRUE(game.Until([&] { return game.Shows("ChestReveal(Clone)"); }));
}

TEST_F(Gifts, GivenCoinsAreCollectedOnceAlsoAfterALostAnswer) {
  int64_t coins = Account().profile.coins;
  for (bool wasLost : {false, true}) {
    game.Server().players.Store(id, FreeCoins::kept, FreeCoins{500});
    game.In([] { RewardRequests::Instance()->FetchFreeRewardAvailability(); });
    ASSERT_TRUE(game.Until([&] { return game.Text("coinAmountLabel") == "500"; }));
    if (wasLost) {
      // The second round sets up what a lost answer leaves behind: the server has booked the coins
      // and keeps none to give, while the popup still offers them.
      game.Server().players.Store(id, FreeCoins::kept, FreeCoins());
      auto player = Account();
      game.Server().players.Book(player, {.coins = 500}, "free coins");
    }
    game.Tap("claimButton");
    EXPECT_TRUE(game.Until([&] { return !game.Shows("FreeReward(Clone)"); }));
    EXPECT_TRUE(Agrees());
    // The expected sum moves along with the rounds: 500 above the start after the first, 1000
    // after the second. Were the lost claim paid again, it would be 1500.
    EXPECT_EQ(Account().profile.coins, coins += 500);
  }
}

TEST_F(Gifts, GivenCoinsWaitForWhoGoesOnWithoutAConnection) {
  game.Server().players.Store(id, FreeCoins::kept, FreeCoins{500});
  auto ask = [] { RewardRequests::Instance()->FetchFreeRewardAvailability(); };
  game.In(ask);
  ASSERT_TRUE(game.Until([&] { return game.Shows("FreeReward(Clone)"); }));
  game.StopServer();
  game.Until([] { return !InternetReachability::Instance()->IsReachable(); });
  game.Tap("claimButton");
  // Without a connection the claim can't be settled, so the back key must close the popup. The
  // coins are still kept on the server, which is why asking again shows them once more.
  game.Back();
  EXPECT_TRUE(game.Until([&] { return !game.Shows("FreeReward(Clone)"); }));
  game.StartServer();
  game.Until([] { return InternetReachability::Instance()->IsOnline(); });
  game.In(ask);
  EXPECT_TRUE(game.Until([&] { return game.Shows("FreeReward(Clone)"); }));
}

TEST_F(LostChest, GivenCoinsArriveAlsoWhenThePlayerGoesBackMeanwhile) {
  int64_t coins = Account().profile.coins;
  far.server.players.Store(id, FreeCoins::kept, FreeCoins{500});
  game.In([] { RewardRequests::Instance()->FetchFreeRewardAvailability(); });
  // Set after the offer has been asked for, so that the answer to the claim is still under way
  // when the player goes back.
  far.middleman.delay = 1;
  game.Tap("claimButton");
  game.Back();
  game.Play(10);
  EXPECT_EQ(game.In([] { return ThePlayer().coins; }), coins + 500);
}

TEST_F(Gifts, GivenCoinsThatHaveGoneMeanwhileHoldNobodyUp) {
  game.Server().players.Store(id, FreeCoins::kept, FreeCoins{500});
  game.In([] { RewardRequests::Instance()->FetchFreeRewardAvailability(); });
  ASSERT_TRUE(game.Until([&] { return game.Text("coinAmountLabel") == "500"; }));
  game.Server().players.Store(id, FreeCoins::kept, FreeCoins());  // collected on another phone
  // Asked again while the popup is open, the server has nothing left to give. The claim must still
  // close the popup.
  game.In([] { RewardRequests::Instance()->FetchFreeRewardAvailability(); });
  game.Play(1);
  game.Tap("claimButton");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("FreeReward(Clone)"); }));
}

}  // namespace
