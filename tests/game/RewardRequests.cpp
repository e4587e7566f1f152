/*
 * Plays whole games against the driver's server and checks what becomes of reward claims, paid
 * goal changes and the referral button when that server answers, refuses or is away. A test puts
 * its own lambda behind a server call, sends the request inside game.In, lets time pass with
 * game.Play and then compares what arrived with what the player's data says. Claims gather in the
 * shared list claims, which Take empties, so a count covers only what has come since the last
 * Take.
 */
#include "rewards/RewardRequests.h"

#include <gtest/gtest.h>

#include "account/LoginManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "menu/InsufficientPopups.h"
#include "net/PlayerProfile.h"
#include "rewards/DailyGoalsData.h"
#include "rewards/FreeRewards.h"
#include "rewards/Goals.h"
#include "social/Invitations.h"
#include "social/SocialRequests.h"
#include "tests/driver/NewPlayer.h"

namespace {

// The wait ends at the menu or at a popup, whichever comes first; without the menu the player is
// taken to be new and led there by NewPlayer. The time played at the end lets claims left from an
// earlier game reach the server before a test counts them.
void ReachMenu(Driver& game) {
  game.Until([&] { return game.Shows("MainMenuScreen") || ScreenFlow::Instance()->GetLastPopup(); });
  if (!game.Shows("MainMenuScreen")) NewPlayer(game);
  game.Play(5);
}

// What the server is asked to give for videos, and whether it does.
std::vector<CFreeReward> claims;
void Take(Driver& game, int status = 200) {
  claims.clear();
  // The status is captured by value because the server calls this after Take has returned.
  auto answer = [status](Call& call) {
    // Noted before the refusal, so refused attempts count too.
    claims.push_back(call.Body<CFreeReward>());
    if (status != 200) throw Refusal("no", status);
    return ToTree(FreeRewards_Data());
  };
  game.Server().Add({{{"POST", NetworkConstant::ClaimFreeReward, answer}}, {}, {}});
}

TEST(RewardRequests, WhatWasEarnedWhileTheServerCouldNotBeToldIsClaimedLaterOnce) {
  Driver first;
  ReachMenu(first);
  Take(first, 500);
  // Slot 1 comes twice on purpose. Three claims, each sent twice, make the 6 attempts below, and
  // slot 1 arrives as index 0.
  for (int slot : {1, 2, 1})
    first.In([&] { RewardRequests::Instance()->ClaimFreeReward(slot, "watchReward"); });
  first.Play(1);
  EXPECT_EQ(claims.size(), 6u) << "each is sent once more";
  EXPECT_EQ(claims[0].index, 0) << "the server counts from 0";
  // The next game opens the same data folder, so what is still owed has to be written there first.
  first.In([] { Of<Device>().SavePreferences(); });

  // Two games share one folder here, so the second begins without a server and gets one only when
  // the first one's has stopped.
  Driver second({.data = first.Data(), .server = false});
  first.StopServer();
  second.StartServer();
  Take(second);
  ReachMenu(second);
  // The refused claims were for slots 1, 2 and 1, and two arrive now: one for each slot, not one
  // for each claim.
  EXPECT_EQ(claims.size(), 2u);
  second.Tap("okayBtn");  // the player is told
  second.Play(1);
  EXPECT_FALSE(second.Shows("okayBtn"));
  // Asking for the rewards again must not send the claims a second time, so the count stays at 2.
  second.In([] { RewardRequests::Instance()->GetFreeRewards(); });
  second.Play(1);
  EXPECT_EQ(claims.size(), 2u);

  // What is refused for good isn't tried again.
  Take(second, 400);
  // The difference from the first part is the status: after 500 a claim is kept for the next game,
  // after 400 it is dropped.
  second.In([] { RewardRequests::Instance()->ClaimFreeReward(3, "watchReward"); });
  second.Play(1);
  second.In([] { Of<Device>().SavePreferences(); });
  Driver third({.data = first.Data(), .server = false});
  second.StopServer();
  third.StartServer();
  Take(third);
  ReachMenu(third);
  EXPECT_TRUE(claims.empty());
}

TEST(RewardRequests, WhatWasEarnedWithoutAConnectionIsClaimedWhenThatIsBack) {
  Driver game;
  ReachMenu(game);
  game.StopServer();
  game.In([] { RewardRequests::Instance()->ClaimFreeReward(2, "watchReward"); });
  game.Play(5);
  game.StartServer();
  Take(game);
  game.Play(20);
  // An assertion, since the next line reads the first element.
  ASSERT_EQ(claims.size(), 1u);
  EXPECT_EQ(claims[0].index, 1);
  EXPECT_TRUE(game.Shows("okayBtn")) << "the player is told";
}

TEST(RewardRequests, FreeEnergyLeadsToTheCityUnlessThePopupWasClosedBefore) {
  for (bool isClosed : {false, true}) {
    Driver game;
    auto player = *game.Server().players.Find(NewPlayer(game));
    // Booking the negative of the balance leaves exactly 0 energies on the server; the game learns
    // of it through GetUserProfile.
    game.Server().players.Book(player, {.energies = -player.profile.energies}, "test");
    game.In([] { LoginManager::Instance()->GetUserProfile(); });
    game.Play(5);
    game.In([&] {
      InsufficientPopup::Show(InsufficientCurrencyType::Coins, popuplistForInsufficient::lobby);
      ScreenFlow::Instance()->ShowPopup(EPopup::THANK_YOU);
    });
    game.Back();  // out of what has come over it
    game.Play(1);
    game.In([&] {
      RewardRequests::Instance()->ClaimFreeEnergyRewards("gotocity");
      // Done in the same step as the claim, so the popup is gone by the time the answer is
      // handled.
      if (isClosed) ScreenFlow::Instance()->RemoveAllActivePopups();
    });
    game.Play(5);
    EXPECT_EQ(game.In([] { return IsIn(EScene::Map); }), !isClosed);
  }
}

TEST(RewardRequests, AnotherGoalIsPaidForOnlyWhenItComes) {
  Driver game;
  ReachMenu(game);
  auto requests = [] { return RewardRequests::Instance(); };
  int64_t gems = game.In([] { return ThePlayer().gems; });
  auto replace = [&] {
    game.In([&] { requests()->ResetGoalWithID(2, 1, 10); });
    game.Play(0.5);
    return game.In([] { return ThePlayer().gems; });
  };
  // Emptied so that goals found after the refused request can only have been fetched anew.
  game.In([] { OfPlayer<Goals>() = {}; });
  EXPECT_EQ(replace(), gems);
  EXPECT_FALSE(game.In([] { return OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.empty(); }))
      << "after a refusal it asks how things stand";

  DailyGoals goals;
  goals.dailyGoals.goals = {{.id = 7}, {.id = 8}};
  auto reset = [goals](Call& call) {
    auto wish = call.Body<CUpdateGoal>();
    // The three fields are strings and are joined: goal 2, level 1 and 10 gems give "2110".
    EXPECT_EQ(wish.goalId + wish.level + wish.deductGems, "2110");
    return ToTree(goals);
  };
  auto claim = [goals](Call&) {
    ClaimRewardData claimed;
    claimed.dailyGoalsMilestone.claimed = true;
    claimed.dailyGoals.dailyGoals.goals = {{.id = 7, .goalClaimed = true}};
    claimed.dailyGoals.goalsMilestone.achievedPoints = 3;
    return ToTree(claimed);
  };
  game.Server().Add(
      {{{"POST", NetworkConstant::updateGoal, reset}, {"POST", NetworkConstant::claimGoalRewards, claim}},
       {},
       {}});
  // The replaced answer books nothing on the server, so it is the game that takes off the 10 gems
  // once the answer has come.
  EXPECT_EQ(replace(), gems - 10);
  game.In([&] {
    EXPECT_EQ(OfPlayer<Goals>().GoalsData.data.dailyGoals.goals.size(), 2u);
    requests()->ClaimGoalRewards(1);
  });
  game.Play(0.5);
  game.In([] {
    auto& goals = OfPlayer<Goals>();
    // Two goals were held and the answer brings one, so the list is replaced and not added to.
    ASSERT_EQ(goals.GoalsData.data.dailyGoals.goals.size(), 1u);
    EXPECT_TRUE(goals.GoalsData.data.dailyGoals.goals[0].goalClaimed);
    EXPECT_EQ(goals.GoalsData.data.goalsMilestone.achievedPoints, 3);
    EXPECT_TRUE(goals.DailyGoalMilestoneData.claimed);
  });
}

TEST(RewardRequests, TheWayToInviteGoesWhenAllRewardsAreTaken) {
  Driver game;
  ReachMenu(game);
  std::string problem;
  // Captures problem by reference, so every call to shown can let the same handler give another
  // error.
  auto answer = [&](Call&) {
    ReferMilestoneData milestones;
    milestones.error = problem;
    return ToTree(milestones);
  };
  game.Server().Add({{{"GET", NetworkConstant::referral_milestones, answer}}, {}, {}});
  auto shown = [&](const char* says) {
    problem = says;
    game.In([] { SocialRequests::Instance()->GetReferANdEarnMilestoneData(); });
    game.Play(0.5);
    return game.In([] { return OfPlayer<Invitations>().showReferEarnButton; });
  };
  // Neither an empty error nor an unknown one may hide the button; only the one text below does.
  // It comes last, since the first two have to find the button still there.
  EXPECT_TRUE(shown(""));
  EXPECT_TRUE(shown("try again"));
  EXPECT_FALSE(shown("user claimed all milestones slots"));
}

}  // namespace
