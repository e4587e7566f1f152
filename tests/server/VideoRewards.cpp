/*
 * Checks the rewards for watched videos, the free gift and the wheel by sending a phone's requests
 * and moving the server's clock between them. Asker turns each answer into the state of the
 * rewards, and the tests hold it against the profile read before and after, so that what the
 * server says it gave must also have arrived. Each test begins at a UTC midnight and builds on the
 * time it has let pass, so its claims and waits can't be reordered.
 */
#include "base/Milliseconds.h"
#include "rewards/FreeRewards.h"
#include "rewards/SpinRecords.h"
#include "server/City.h"
#include "tests/server/Phone.h"

namespace {

using Milliseconds::kMinute, Milliseconds::kHour;

// From 06:00 UTC, SetUp waits 24 - 6 = 18 hours; at midnight exactly it waits a whole day.
struct VideoRewards : ServerTest {
  void Wait(int64_t milliseconds) { loop.SetUtc(loop.UtcMilliseconds() + milliseconds); }
  // The next full day, so that no test runs into one.
  void SetUp() override { Wait(24 * kHour - loop.UtcMilliseconds() % (24 * kHour)); }
};

struct Asker : Phone {
  using Phone::Phone;
  VideoReward Rewards() {
    return FromJson<FreeRewards_Data>(Ask("GET", NetworkConstant::FreeRewards)).videoReward;
  }
  // The answer is parsed even when the claim is refused, so callers look at phone.status as well.
  VideoReward Claim(const std::string& type, int index, const std::string& day = {}) {
    Json told = Ask("POST", NetworkConstant::ClaimFreeReward, ToTree(CFreeReward{type, index, day}));
    return FromJson<FreeRewards_Data>(told).videoReward;
  }
};

TEST_F(VideoRewards, AreGivenOneAfterTheOtherOnceEachAndBeginAnewEachDay) {
  Asker phone(*this);
  phone.Login();
  auto chain = phone.Rewards().watchReward;
  ASSERT_EQ(chain.size(), 5u);
  for (int link = 0; link < 5; ++link) {
    SCOPED_TRACE(link);
    // On the last turn this asks for index 5, beyond the chain, which must be refused too.
    phone.Claim("watchReward", link + 1);
    EXPECT_EQ(phone.status, 400) << "another one comes first";
    auto before = phone.Profile();
    auto told = phone.Claim("watchReward", link);
    EXPECT_EQ(phone.status, 200);
    auto after = phone.Profile();
    auto& won = told.watchReward[size_t(link)];
    EXPECT_TRUE(won.collect);
    // The reward's type serves as the index, so the order here has to be that of the types'
    // numbers.
    int64_t gain[] = {after.coins - before.coins, after.bricks - before.bricks, after.gems - before.gems,
                      after.energies - before.energies};
    EXPECT_EQ(gain[won.reward.type], won.reward.discard ? 0 : won.reward.value);

    auto again = phone.Claim("watchReward", link);
    EXPECT_EQ(phone.status, 200) << "the first answer may have got lost";
    EXPECT_TRUE(Same(again.watchReward, told.watchReward));
    EXPECT_EQ(phone.Profile().coins, after.coins);
    if (link == 4) break;
    EXPECT_EQ(told.watchTimeRem, 5 * kMinute);
    phone.Claim("watchReward", link + 1);
    EXPECT_EQ(phone.status, 400) << "not before its time";
    Wait(5 * kMinute);
  }
  // Four waits of 5 minutes have passed since midnight, which leaves about 23 hours and 40
  // minutes.
  int64_t untilTomorrow = phone.Rewards().watchTimeRem;
  EXPECT_GT(untilTomorrow, 20 * kHour);
  Wait(untilTomorrow);
  auto fresh = phone.Rewards();
  EXPECT_EQ(fresh.watchTimeRem, 0);
  EXPECT_TRUE(Same(fresh.watchReward, chain));
}

TEST_F(VideoRewards, WhoWatchedBeforeMidnightIsPaidAfterIt) {
  Asker phone(*this);
  phone.Login();
  std::string day = phone.Rewards().day;
  for (int link : {0, 1}) {
    phone.Claim("watchReward", link, day);
    Wait(5 * kMinute);
  }
  // It is now ten past midnight on the next day, with link 2 of the old chain due but unclaimed.
  Wait(24 * kHour);
  int64_t coins = phone.Profile().coins;
  phone.Claim("watchReward", 0, day);
  EXPECT_EQ(phone.Profile().coins, coins) << "it was paid before midnight";
  int64_t gems = phone.Profile().gems;
  // The second claim repeats the first. Both are held against the gems from before the loop, so
  // paying twice would show as 4 more.
  for (int times = 0; times < 2; ++times) {
    auto fresh = phone.Claim("watchReward", 2, day);
    EXPECT_EQ(phone.status, 200);
    EXPECT_FALSE(fresh.watchReward[0].collect) << "today's chain begins anew all the same";
    EXPECT_EQ(phone.Profile().gems, gems + 2);
  }
  // Link 3 of that day was never claimed, so 4 is out of turn.
  phone.Claim("watchReward", 4, day);
  EXPECT_EQ(phone.status, 400);
}

TEST_F(VideoRewards, AGiftIsThereEveryEightHours) {
  Asker phone(*this);
  phone.Login();
  EXPECT_EQ(phone.Rewards().freeReward.remainTime, 0);
  for (int gift = 0; gift < 4; ++gift) {
    int64_t before = phone.Profile().coins;
    auto told = phone.Claim("freeReward", -1);
    EXPECT_EQ(phone.Profile().coins, before + 100);
    EXPECT_EQ(told.freeReward.remainTime, 8 * kHour);
    // One minute too early is refused; the minute after it makes the next turn's gift due.
    Wait(8 * kHour - kMinute);
    phone.Claim("freeReward", -1);
    EXPECT_EQ(phone.status, 400);
    EXPECT_EQ(phone.Profile().coins, before + 100);
    Wait(kMinute);
  }
}

TEST_F(VideoRewards, TheWheelGoesWithTheBankAndStopsOnEnergyOnlyWhereThereIsRoomForIt) {
  Phone phone(*this);
  phone.Login();
  auto player = *server->players.Find(phone.Profile()._userId);
  // Books the difference to 5, up or down: 2 energies get 3 more, 7 lose 2.
  server->players.Book(player, {.energies = 5 - player.profile.energies}, "test");
  // The best win in coins of turns 0 to 59, and of 60 to 119 after the business was raised. One
  // spin alone would say little, as it depends on where the wheel stops.
  int most[2] = {};
  for (int turn = 0; turn < 120; ++turn) {
    if (turn == 60) {
      City city(*server, player);
      city.kept.business = 16;
      city.Save();
    }
    // Three spins a day: the clock moves on before turns 0, 3, 6 and so on.
    if (turn % 3 == 0) Wait(24 * kHour);
    Json spin = ToTree(CSpinWheelData{int(TypeOfSpins::RV), std::to_string(turn)});
    auto won = FromJson<SpinData>(phone.Ask("POST", NetworkConstant::spinWheel, spin));
    ASSERT_EQ(phone.status, 200);
    EXPECT_EQ(won.reward.energies, 0);
    most[turn / 60] = std::max(most[turn / 60], won.reward.coins);
  }
  EXPECT_GT(most[1], most[0]);
}

}  // namespace
