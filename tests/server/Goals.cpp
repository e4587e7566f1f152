/*
 * Checks the daily goals from the deed that counts to the reward that is paid. The tests reach a
 * goal by counting on the server, claim it from a phone by its place in the list, ask for the next
 * one and compare the balances with what the answers promised. Many requests are sent twice,
 * because a phone repeats itself when an answer is lost, and the repeat must neither pay nor
 * charge again. Days pass by moving the loop's clock.
 */
#include "menu/InGameNotificationData.h"
#include "server/Chests.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "server/Items.h"
#include "tests/server/Phone.h"

namespace {

struct Goals : ServerTest {
  Goals() : phone(*this) {
    phone.Login();
    phone.Connect();
    Change([&](PlayerAccount& player) { server->players.Book(player, {.energies = -5}, "test"); });
  }
  // Loads the account anew inside the transaction, so that a change starts from what the phone's
  // requests have left. Nothing is saved here: the callback has to store what it alters.
  void Change(const std::function<void(PlayerAccount&)>& change) {
    server->InTransaction([&] {
      auto player = *server->players.FindBy(Account::device, phone.device);
      change(player);
    });
  }
  // Counts the whole target in one go on top of any earlier progress, so the goal is reached
  // whatever was done before.
  void Reach(const Goal& goal) {
    Change([&](auto& player) { CountForGoals(*server, player, GoalType(goal.type), goal.target); });
  }
  // The ll suffix keeps the product out of int, which would overflow from 25 days on: 25 *
  // 86'400'000 is 2'160'000'000.
  void Wait(int days) { loop.SetUtc(loop.UtcMilliseconds() + days * 86'400'000ll); }

  DailyGoals Today() { return FromJson<DailyGoals>(phone.Ask("GET", NetworkConstant::getCurrentGoals)); }
  Goal At(size_t place) { return Today().dailyGoals.goals.at(place); }
  ClaimRewardData Claim(size_t place, int id = 0) {
    CGoalData claim{std::to_string(place), std::to_string(id)};
    return FromJson<ClaimRewardData>(phone.Ask("POST", NetworkConstant::claimGoalRewards, ToTree(claim)));
  }
  // The price is what the phone believes it has to pay. In replaces goes the id of the goal that
  // should leave, by which the server can tell a repeated wish from a new one; 0 leaves it
  // unnamed.
  int Renew(size_t place, const char* gems, int replaces = 0) {
    CUpdateGoal wish{std::to_string(place), "1", gems, replaces ? std::to_string(replaces) : ""};
    phone.Ask("POST", NetworkConstant::updateGoal, ToTree(wish));
    return phone.status;
  }
  Balances Owned() {
    auto own = phone.Profile();
    // The last two balances are set to zero and so drop out of the comparisons.
    return {own.coins, own.gems, own.bricks, own.energies, 0, 0};
  }

  Phone phone;
};

// What the answer to a claim says that it brought.
Balances With(Balances before, const Goal& goal, const ClaimRewardData& claim) {
  // The array is indexed by reward type, and its order differs from that of Balances: type 2 is
  // gems, so a reward of type 2 and value 5 adds 5 gems. A type above 3 would read past the end.
  int64_t* all[] = {&before.coins, &before.bricks, &before.gems, &before.energies};
  for (auto& won : {goal.rewards, claim.dailyGoalsMilestone.rewards}) *all[won.type] += won.value;
  return before;
}

TEST_F(Goals, EachPaysOnceAndTheNextAsksForTwiceAsMuch) {
  for (size_t place = 0; place < 4; ++place) {
    Goal goal = At(place);
    Claim(place);
    EXPECT_EQ(phone.status, 400) << "not yet reached";
    phone.Told();
    Reach(goal);
    Play(0.2);
    EXPECT_EQ(phone.Told(), "Notifications ");
    EXPECT_EQ(FromJson<InGameNotificationData>(phone.pushed).data.name, goal.name);

    Balances before = Owned();
    before = With(before, goal, Claim(place));
    EXPECT_EQ(ToJson(Owned()), ToJson(before));
    // This claim names no goal and is refused. With the goal's id it would be answered like the
    // first, as the test of the chests shows.
    Claim(place);
    EXPECT_EQ(phone.status, 400);

    ASSERT_TRUE(At(place).goalClaimed);
    EXPECT_EQ(Renew(place, "0", goal.id), 200);
    Goal next = At(place);
    EXPECT_FALSE(next.goalClaimed);
    // The next goal may be of another kind; only for the same kind does the target double, say
    // from 3 to 6.
    if (next.type == goal.type) {
      EXPECT_EQ(next.target, 2 * goal.target);
    }
    // The named goal has already gone, so the repeat must not push out its successor as well.
    EXPECT_EQ(Renew(place, "0", goal.id), 200) << "sent twice";
    EXPECT_EQ(At(place).id, next.id);
    EXPECT_EQ(ToJson(Owned()), ToJson(before));
  }
}

TEST_F(Goals, StarsOpenEachChestOnceADay) {
  // The clock also moves on after the second round, which is why the points are back at 0 below.
  for (int day = 0; day < 2; ++day, Wait(1)) {
    std::vector<int> opened;
    for (int claims = 0; claims < 24; ++claims) {
      size_t place = size_t(claims) % 4;
      Goal goal = At(place);
      Reach(goal);
      Change([&](auto& player) {
        // Energies are brought to zero before the balances are read, or this booking would show up
        // as a difference.
        server->players.Book(player, {.energies = -player.profile.energies}, "test");
      });
      Balances before = Owned();
      auto claim = Claim(place);
      auto& milestone = claim.dailyGoals.goalsMilestone;
      if (claim.dailyGoalsMilestone.claimed) {
        opened.push_back(milestone.targetPoints);
        EXPECT_GE(milestone.achievedPoints, milestone.targetPoints);
        EXPECT_GT(claim.dailyGoalsMilestone.rewards.value, 0);
      }
      // Naming the goal makes the server repeat its first answer, chest included. The balances
      // below allow for one payment only.
      auto again = Claim(place, goal.id);
      EXPECT_TRUE(Same(again.dailyGoalsMilestone, claim.dailyGoalsMilestone)) << "its answer may get lost";
      EXPECT_EQ(ToJson(Owned()), ToJson(With(before, goal, claim)));
      Renew(place, "0", goal.id);
    }
    // Each threshold appears once and in rising order, on the second day as on the first.
    EXPECT_THAT(opened, testing::ElementsAre(5, 10, 15));
  }
  EXPECT_EQ(Today().goalsMilestone.achievedPoints, 0);
}

TEST_F(Goals, AnotherOneCostsWhatItSaysAndNoRewardGetsLost) {
  Balances before = Owned();
  Goal goal = At(1);
  EXPECT_EQ(Renew(1, "5", goal.id), 200);
  EXPECT_EQ(Renew(1, "5", goal.id), 200) << "sent twice";
  // Two requests went out, but 5 gems are taken once.
  before.gems -= 5;
  EXPECT_EQ(ToJson(Owned()), ToJson(before));
  EXPECT_NE(At(1).type, goal.type);

  for (const char* price : {"-5", "1"}) EXPECT_EQ(Renew(1, price), 400) << price;
  // A price of 0 for an unclaimed goal stands for a video, and the third on one day is refused.
  for (int videos = 1; videos <= 3; ++videos) EXPECT_EQ(Renew(1, "0"), videos <= 2 ? 200 : 400);
  Goal reached = At(2);
  Reach(reached);
  // A goal that is reached but not claimed can't be swapped, as its reward would go with it.
  EXPECT_EQ(Renew(2, "5", reached.id), 400);
  // Place 4 is one past the last goal, and size_t(-1) is sent as a huge number.
  for (size_t nowhere : {size_t(4), size_t(-1)}) EXPECT_EQ(Renew(nowhere, "0"), 400);
  EXPECT_EQ(ToJson(Owned()), ToJson(before));

  // Nor overnight, while the others begin anew.
  Wait(1);
  auto tomorrow = Today().dailyGoals.goals;
  EXPECT_EQ(tomorrow[2].id, reached.id);
  EXPECT_NE(tomorrow[1].id, goal.id);
  Claim(2);
  EXPECT_EQ(phone.status, 200);
}

TEST_F(Goals, TwoPhonesOfOnePlayerAreGivenItOnce) {
  Phone other(*this, phone.device);
  other.Login();
  Goal goal = FromJson<DailyGoals>(other.Ask("GET", NetworkConstant::getCurrentGoals)).dailyGoals.goals.at(0);
  Reach(goal);
  auto bookings = [&] {
    int times = 0;
    Change([&](auto& player) { times = server->players.TimesBooked(player, "daily goal"); });
    return times;
  };
  CUpdateGoal next{"0", "1", "0", std::to_string(goal.id)};
  for (Phone* each : {&other, &phone, &other}) {
    // After the first round place 0 holds the unreached successor, so later claims find nothing to
    // pay and later updates name a goal that is gone.
    each->Ask("POST", NetworkConstant::claimGoalRewards, ToTree(CGoalData{"0"}));
    each->Ask("POST", NetworkConstant::updateGoal, ToTree(next));
    EXPECT_EQ(bookings(), 1);
  }
  auto now = FromJson<DailyGoals>(other.Ask("GET", NetworkConstant::getCurrentGoals)).dailyGoals.goals.at(0);
  EXPECT_EQ(now.id, 5) << "one goal has followed the day's first four";
}

TEST_F(Goals, NobodyIsAskedToBuildOnceEverythingStands) {
  auto findPlace = [&] {
    auto goals = Today().dailyGoals.goals;
    // Gives the number of goals, 4, when none of them asks for building.
    return size_t(std::ranges::find(goals, int(GoalType::Build), &Goal::type) - goals.begin());
  };
  while (findPlace() == 4) Wait(1);
  size_t place = findPlace();
  Change([&](auto& player) {
    City city(*server, player);
    city.kept.business = 1000;
    city.Save();
    // One deed is counted after the city is complete, yet the goal must be fulfilled, since
    // nothing is left to build for the rest.
    CountForGoals(*server, player, GoalType::Build);
  });
  EXPECT_EQ(At(place).targetAchieved, 3) << "there was only one left to build";
  Claim(place);
  EXPECT_EQ(Renew(place, "0"), 200);
  EXPECT_EQ(findPlace(), 4u);
}

TEST_F(Goals, KindsThatAskForTheSameDeedAreCountedToo) {
  using enum GoalType;
  const std::pair<GoalType, GoalType> deeds[] = {
      {BuildMore, Build}, {MoreVideos, Video}, {MoreSpins, Spin}, {Play, Play}};
  // The server's own price table is changed in place. It has to happen before Today draws the
  // first goals from it.
  auto& kinds = const_cast<Economy&>(server->configuration.Prices()).goals.kinds;
  kinds.clear();
  for (auto [kind, deed] : deeds) kinds.push_back({.target = 1, .type = int(kind), .stars = 1});
  Today();
  for (auto [kind, deed] : deeds) Change([&](auto& player) { CountForGoals(*server, player, deed); });
  for (auto& goal : Today().dailyGoals.goals) EXPECT_EQ(goal.targetAchieved, 1) << goal.type;
}

TEST_F(Goals, AVideoCountsWhateverItIsWatchedFor) {
  auto& goals = const_cast<Economy&>(server->configuration.Prices()).goals;
  goals.aDay = 2;
  // Nine is more than the videos watched here, so the goal stays open until Reach. With two kinds
  // and two goals a day, the video goal is at place 0 or 1.
  goals.kinds = {{.target = 9, .type = int(GoalType::Video)}, {.target = 9, .type = int(GoalType::Play)}};
  size_t place = At(0).type == int(GoalType::Video) ? 0 : 1;
  Change([&](auto& player) {
    Chests chests(*server, player);
    for (int wins = 0; wins < 2; ++wins) chests.Win({}, 0);
    auto slots = chests.Slots().SS.S;
    chests.Start({slots[1]._id, ""});
    chests.Start({slots[0]._id, "0"});
    chests.WatchVideo({slots[1]._id, "0"});
    chests.Hurry(slots[1]._id, 86'400'000);
    for (int told = 0; told < 2; ++told) chests.WatchVideo({slots[1]._id, "1"});  // it ran until it was ready
    Items(*server, player).WatchVideo(EquipmentItemType::AVATAR, 24, 0);
  });
  // Both kinds are in use, so a third is added for the replacement to choose.
  goals.kinds.push_back({.target = 9, .type = int(GoalType::Win)});
  Renew(1 - place, "0");  // another goal
  EXPECT_EQ(At(place).targetAchieved, 5);
  Reach(At(place));
  Claim(place);
  Renew(place, "0");
  EXPECT_NE(At(place).type, int(GoalType::Video)) << "there are only so many a day";
}

TEST_F(Goals, EveryBetHasItsChests) {
  auto& values = server->configuration.Values();
  for (auto& lobby : *values.classicLobbies->PUBLIC.CLASSIC)
    EXPECT_EQ(std::ranges::count(*values.daliyGoalChestData.Milestone, lobby.betCoins, &CDGMilestone::entry),
              1)
        << lobby.betCoins;
}

}  // namespace
