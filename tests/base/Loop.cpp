/*
 * Checks that Loop calls timers in order and on time, first with a clock that only Advance()
 * moves, then with the real one.
 */
#include "base/Loop.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace {

TEST(Loop, ADrivenClockCallsInOrderAndAtItsTime) {
  Loop loop(Loop::Time::Driven);
  std::string told;
  auto b = loop.After(2, [&] { told += "b"; });
  auto a = loop.After(1, [&] {
    told += "a";
    // Posted from within a timer, this still runs during the same Advance().
    loop.Post([&] { told += "!"; });
  });
  auto cancelled = loop.After(1, [&] { told += "x"; });
  // Its exception must not keep `b` from being called later.
  auto failing = loop.After(1, [] { throw std::runtime_error("on purpose"); });
  cancelled.Cancel();
  loop.Advance(0.9);
  EXPECT_EQ(told, "");
  loop.Advance(0.1);
  EXPECT_EQ(told, "a!");
  loop.Advance(5);
  EXPECT_EQ(told, "a!b");
  EXPECT_FALSE(b.IsDue());
}

TEST(Loop, TheRealClockWaitsNoLongerThanItMust) {
  Loop loop;
  double called = 0;
  auto timer = loop.After(0.02, [&] { called = loop.Now(); });
  loop.WaitUntil(loop.Now() + 1);
  EXPECT_GE(called, 0.02);
  EXPECT_LT(called, 0.5) << "it slept until the end";
}

}  // namespace
