/*
 * Lets a Resident play while the test's clock is wrong by up to 30 days either way, then sets it
 * right and asks the server what it offers. Both tests keep the right time in a variable and set
 * the clock relative to it, so the order of the SetUtc calls is the scenario itself.
 */
#include <algorithm>

#include "base/Milliseconds.h"
#include "chests/ChestRecords.h"
#include "city/MapRecords.h"
#include "rewards/FreeRewards.h"
#include "tests/server/month/Resident.h"

namespace {

using Milliseconds::kDay, Milliseconds::kHour;

struct WrongClock : ServerTest {};

// All that comes again after a time was noted in the future, and must not be waited for until then.
TEST_F(WrongClock, CostsNobodyAnythingOnceItIsRightAgain) {
  Resident who(*this, {.name = "Somebody", .matches = 2});
  who.Look();
  int64_t then = loop.UtcMilliseconds();
  // Going from 30 days ahead to one hour ahead is already a step back, and the last look happens
  // long before the times noted in the first.
  for (int64_t ahead : {30 * kDay, kHour, -30 * kDay}) {
    loop.SetUtc(then + ahead);
    who.Look();
  }
  // One minute after the right time it is still the day of the first look, so its login reward is
  // gone; a day later the next one is due.
  loop.SetUtc(then + 60'000);
  EXPECT_LT(who.Login().bonusStreak, 0) << "today's came before";
  loop.SetUtc(then + kDay);
  EXPECT_GE(who.Login().bonusStreak, 0);
  EXPECT_EQ(who.Profile().remSpinTime, 0);
  auto gifts = who.See<FreeRewards_Data>(NetworkConstant::FreeRewards).videoReward;
  EXPECT_EQ(gifts.freeReward.remainTime, 0);
  EXPECT_EQ(gifts.watchTimeRem, 0);
  // Half of what twelve hours bring is enough: with perHrEarn at 100 the balance must be 600 or
  // more.
  auto bank =
      who.Post<AllSpecialBusinessData>(MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API, BankSeen()).bankData;
  EXPECT_GE(bank->balance, 12 * bank->perHrEarn / 2) << "it has earned since";
  auto chests = who.See<GACHA::FetchSlotResponse>(NetworkConstant::FetchSlotData);
  for (auto& slot : chests.SS.S) EXPECT_LE(slot.UAT, chests.CTM + slot.SPS.UA);
  who.Look();
}

// What somebody had before the clock went back isn't there a second time.
TEST_F(WrongClock, GivesNobodyAnythingTwiceOnceItIsRightAgain) {
  Resident who(*this, {.name = "Somebody", .matches = 2});
  who.Look();
  struct Had {
    int64_t untilGift, untilSpin;
    int videos, balance;
  };
  auto look = [&] {
    auto gifts = who.See<FreeRewards_Data>(NetworkConstant::FreeRewards).videoReward;
    auto bank =
        who.Post<AllSpecialBusinessData>(MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API, BankSeen()).bankData;
    return Had{gifts.freeReward.remainTime, who.Profile().remSpinTime,
               int(std::ranges::count(gifts.watchReward, true, &WatchReward::collect)), bank->balance};
  };
  int64_t then = loop.UtcMilliseconds();
  Had before = look();
  loop.SetUtc(then - 30 * kDay);
  // The result is dropped, since it's the asking at the wrong time that matters here.
  look();
  loop.SetUtc(then + 60'000);
  Had after = look();
  // Only a minute lies between the two looks, so a wait of 10 hours may shrink to 9 hours 59. The
  // hour of slack allows that, but not that such a wait has dropped to 0.
  EXPECT_GT(after.untilGift, before.untilGift - kHour);
  EXPECT_GT(after.untilSpin, before.untilSpin - kHour);
  EXPECT_EQ(after.videos, before.videos);
  EXPECT_EQ(after.balance, before.balance);
}

}  // namespace
