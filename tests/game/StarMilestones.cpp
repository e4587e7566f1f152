/*
 * Collects star milestone rewards by tapping, and compares the server's books, the counters on the
 * screen and the state of the reward's own button and picture. Open makes a player, books stars
 * and energy on the server and hands over to Return, which fetches the profile and opens the
 * milestones page. Tests about lost or failed answers put a FarServer's middleman between phone
 * and server; the others use the driver's own server.
 */
#include "account/LoginManager.h"
#include "city/MapSceneController.h"
#include "menu/MenuTap.h"
#include "net/InternetReachability.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

// The loop is shared with the drivers that are given it. The player's id is empty until Open has
// run, so MoneyAt can be asked only after that.
struct StarMilestones : testing::Test, Installation {
  Loop loop{Loop::Time::Driven};
  std::string player;

  // The first milestones are at 5 and 10 stars.
  void Open(Driver& game, GameServer& server, int stars, int energies = 0) {
    player = NewPlayer(game);
    auto account = *server.players.Find(player);
    // Book adds to what is there, so energies are passed as a difference: with 5 in the profile
    // and 4 wanted, -1 is booked.
    server.players.Book(account, {.energies = energies - account.profile.energies, .stars = stars}, "test");
    Return(game);
  }
  static void Return(Driver& game) {
    game.Until([] { return InternetReachability::Instance()->IsOnline(); });
    // The stars were booked without the phone's knowledge, so the profile must be fetched before
    // the page is opened.
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(3);
    game.Tap("Btn_StarMilestone");
    game.Play(2);
  }
  static bool CanBeCollected(Driver& game, const std::string& reward) {
    return game.Find(reward + "/CollectButton")->IsActive();
  }
  static bool IsCollected(Driver& game, const std::string& reward) {
    // Both conditions are needed, because between the tap and the answer the button is already
    // gone but the reward doesn't count as collected.
    return game.Find(reward + "/StatusImage")->IsActive() && !CanBeCollected(game, reward);
  }
};

TEST_F(StarMilestones, EachRewardThatIsReachedFliesToItsCounter) {
  Driver game({.loop = &loop});
  // Twelve stars reach the milestones at 5 and 10 but not the one at 20, and 4 energies leave room
  // for one more.
  Open(game, game.Server(), 12, 4);
  Money before = MoneyAt(game.Server(), player);
  EXPECT_FALSE(CanBeCollected(game, "milestone20/rewards/coins"));
  game.Tap("milestone10/rewards/gems/CollectButton");
  game.Tap("milestone10/rewards/energy/CollectButton");
  game.Play(0.3);
  EXPECT_EQ(MoneyShown(game), before) << "it is seen when it lands";
  game.Play(6);
  before += {.gems = 2, .energies = 1};
  EXPECT_EQ(MoneyAt(game.Server(), player), before) << "there was room for one";
  EXPECT_EQ(MoneyShown(game), before);
  EXPECT_TRUE(IsCollected(game, "milestone10/rewards/gems"));
  EXPECT_TRUE(CanBeCollected(game, "milestone10/rewards/coins"));
}

TEST_F(StarMilestones, AfterTheLastOneTheStarsAreStillCounted) {
  Driver game({.loop = &loop});
  Open(game, game.Server(), 520);
  EXPECT_EQ(game.Text("StarLevelText"), "520");
  game.Back();
  game.Play(2);
  EXPECT_EQ(game.Text("Btn_StarMilestone/label"), "520");
}

TEST_F(StarMilestones, EnergyWithoutRoomIsNotTakenUnasked) {
  Driver game({.loop = &loop});
  Open(game, game.Server(), 12, 5);
  game.Tap("milestone10/rewards/energy/CollectButton");
  // With 5 energies there is no room, so the tap only brings up a question; after Cancel the
  // reward must still be there to collect.
  game.Tap("Btn_Cancel");
  game.Play(2);
  EXPECT_TRUE(CanBeCollected(game, "milestone10/rewards/energy"));
}

TEST_F(StarMilestones, ALostAnswerCostsNothingAndGivesNothingTwice) {
  FarServer far;
  // Kept outside the block because the sum has to hold across both runs of the game.
  Money before;
  {
    // The block's end closes this game, and the second Driver below starts from the same
    // far.phone.
    Driver game(far.phone);
    Open(game, far.server, 12);
    before = MoneyAt(far.server, player);
    far.middleman.only = NetworkConstant::ClaimStarRewards;
    far.middleman.harm = Middleman::Harm::Late;
    game.Tap("milestone5/rewards/coins/CollectButton");
    game.Play(1);
    EXPECT_FALSE(IsCollected(game, "milestone5/rewards/coins")) << "nobody knows yet";
    EXPECT_FALSE(CanBeCollected(game, "milestone5/rewards/coins"));
    // Long enough for the claim to be asked again. However often that happens, just one 200 may be
    // added.
    game.Play(40);
    before.coins += 200;
    EXPECT_EQ(MoneyAt(far.server, player), before);
    EXPECT_EQ(MoneyShown(game), before);
    EXPECT_TRUE(IsCollected(game, "milestone5/rewards/coins"));
    game.Tap("milestone10/rewards/coins/CollectButton");
    // Too short for the late answer, so the game closes with this claim open. The next start has
    // to settle it, which makes 400 coins in all: 200 for each of the two milestones.
    game.Play(0.5);
  }
  // The game was closed before the answer.
  far.middleman.harm = Middleman::Harm::None;
  Driver game(far.phone);
  Return(game);
  before.coins += 200;
  EXPECT_EQ(MoneyAt(far.server, player), before);
  EXPECT_EQ(MoneyShown(game), before);
  EXPECT_TRUE(IsCollected(game, "milestone10/rewards/coins"));
}

TEST_F(StarMilestones, ComeWhenTheServerIsWellAgain) {
  FarServer far;
  far.middleman.only = NetworkConstant::StarMilestone;
  far.middleman.harm = Middleman::Harm::Fails;
  Driver game(far.phone);
  Open(game, far.server, 12);
  EXPECT_FALSE(game.Shows("milestone5"));
  far.middleman.harm = Middleman::Harm::None;
  // That the milestones have come is shown by the tap itself, which needs the button.
  game.Tap("milestone5/rewards/coins/CollectButton");
}

TEST_F(StarMilestones, AreSeenOnTheMapAlsoWhereHomeHasAskedInVain) {
  FarServer far;
  far.middleman.only = NetworkConstant::StarMilestone;
  far.middleman.harm = Middleman::Harm::Fails;
  Driver game(far.phone);
  NewPlayer(game);
  // Home asks and fails in this time. The harm ends before the way to the map, which must then ask
  // for itself.
  game.Play(3);
  far.middleman.harm = Middleman::Harm::None;
  game.Tap("btnBrassmoor");
  EXPECT_TRUE(game.Until([&] { return game.Shows("StarMilestoneStarText"); }));
}

TEST_F(StarMilestones, WhatWasCollectedOnAnotherPhoneIsGone) {
  Driver game({.loop = &loop});
  Open(game, game.Server(), 5);
  Money before = MoneyAt(game.Server(), player);
  // The other one has just claimed it.
  game.Server().InTransaction([&] {
    auto account = *game.Server().players.Find(player);
    // Booked under the reason and note of the reward that is tapped below, so the server can see
    // that it has been given. The tap may then add nothing: the total is 200 above before, not
    // 400.
    game.Server().players.Book(account, {.coins = 200}, "star milestone", "star 5 coins");
  });
  game.Tap("milestone5/rewards/coins/CollectButton");
  game.Play(6);
  before.coins += 200;
  EXPECT_EQ(MoneyAt(game.Server(), player), before);
  EXPECT_EQ(MoneyShown(game), before);
  EXPECT_TRUE(IsCollected(game, "milestone5/rewards/coins"));
}

TEST_F(StarMilestones, AreAlsoReachedFromTheMap) {
  Driver game({.loop = &loop});
  Open(game, game.Server(), 12);
  game.Back();
  game.Tap("btnBrassmoor");
  EXPECT_TRUE(game.Until([&] { return game.Shows("ground"); }));
  game.Play(6);
  game.Tap("btn_StarMilestone");
  game.Tap("milestone5/rewards/coins/CollectButton");
  game.Play(5);
  EXPECT_TRUE(IsCollected(game, "milestone5/rewards/coins"));
  game.Tap("btnBack");
  game.Play(1);
  EXPECT_TRUE(game.Shows("MapUIScreen"));
  // The coins of milestone 5 are taken, which leaves the gems, energy and coins of milestone 10.
  EXPECT_EQ(game.Text("MilestoneNotificationText"), "3");
}

}  // namespace
