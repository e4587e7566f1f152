/*
 * Checks how durations are written as text, and how Timer and GlobalTimer keep time while the game
 * runs, is away or has lost the timer object. The Timers fixture drives the clock itself, through
 * Play, Away or the loop, so no test waits for real seconds. A Hearer beside each timer counts how
 * often its end was reported. Running timers are saved under their names, and that is how a later
 * one takes up where an earlier one was.
 */
#include <gtest/gtest.h>

#include "app/TimerUtility.h"
#include "app/spare/GlobalTimer.h"
#include "app/spare/TimeManagement.h"
#include "app/spare/Timer.h"
#include "engine/core/Stage.h"
#include "tests/driver/Driver.h"

namespace {

TEST(TimeTexts, ShowTheLargestUnitsFirst) {
  using U = TimerUtility;
  struct Case {
    int64_t seconds;
    const char *plain, *offer, *three, *two;
  };
  // 172799 is one second short of two days. The offer text drops minutes and seconds once there is
  // a day, and the last two columns keep leading zeros from the hours or from the minutes on.
  for (auto& c : std::vector<Case>{
           {0, "00s", "00s", "00h:00m:00s", "00m:00s"},
           {59, "59s", "59s", "00h:00m:59s", "00m:59s"},
           {60, "01m:00s", "01m:00s", "00h:01m:00s", "01m:00s"},
           {3725, "01h:02m:05s", "01h:02m:05s", "01h:02m:05s", "01h:02m:05s"},
           {86400, "01d:00h:00m:00s", "01d:00h", "01d:00h:00m:00s", "01d:00h:00m:00s"},
           {172799, "01d:23h:59m:59s", "01d:23h", "01d:23h:59m:59s", "01d:23h:59m:59s"},
       }) {
    EXPECT_EQ(U::GetFormattedTime(c.seconds), c.plain);
    EXPECT_EQ(U::GetFormattedTimeForIapEvent(c.seconds), c.offer);
    EXPECT_EQ(U::GetTimeWithoutIndiacator(c.seconds), c.three);
    EXPECT_EQ(U::GetTimeWithoutIndiacator1(c.seconds), c.two);
  }
}

class Hearer : public Component {
 public:
  void Hear() { ++heard; }
  int heard = 0;
};

class Timers : public testing::Test {
 protected:
  Timer& Make(const char* name, ETimerType type = ETimerType::COUNT_DOWN) {
    return *game.In([&] {
      SceneObject& object = *SceneObject::Make(Of<Stage>().Scene(), name);
      auto& timer = object.Add<Timer>();
      timer.SetTimerName(name);
      timer.timerType = type;
      timer.AddListener(Handler(&object.Add<Hearer>(), &Hearer::Hear));
      return &timer;
    });
  }
  int Heard(Timer& timer) { return timer.Get<Hearer>()->heard; }
  // The game is away while the clock goes on.
  void Away(double seconds) {
    // The clock moves while the stage is paused, so the timer can't count this time tick by tick
    // and has to work it out on return.
    game.In([] { Of<Stage>().Pause(true); });
    loop.Advance(seconds);
    game.In([] { Of<Stage>().Pause(false); });
  }

  // Stands before game, which gets its address: members are destroyed in reverse order, so the
  // loop outlives the driver that uses it.
  Loop loop{Loop::Time::Driven};
  Driver game{{.open = "Night", .loop = &loop}};
};

TEST_F(Timers, ACountdownEndsOnceAndLeavesNoFile) {
  Timer& timer = Make("turn");
  game.In([&] { timer.DurationInSec(3).StartTimer(); });
  Away(0);
  EXPECT_TRUE(game.In([] { return Timer::CheckTimerExists("turn"); }));
  game.Play(2.5);
  // 3 - 2.5 leaves half a second, shown as a whole one: what is left is rounded up.
  EXPECT_EQ(timer.ShowTick(), "01s");
  // Starting again gives the full three seconds back. After 2.5 more, half a second is left and no
  // end has been heard, though five seconds have passed in all.
  game.In([&] { timer.StartTimer(); });  // again while it runs
  game.Play(2.5);
  EXPECT_EQ(timer.GetTick(), 1);
  EXPECT_EQ(Heard(timer), 0);
  game.Play(5);
  EXPECT_EQ(Heard(timer), 1);
  EXPECT_FALSE(timer.IsRunning());
  EXPECT_FALSE(game.In([] { return Timer::CheckTimerExists("turn"); }));
}

TEST_F(Timers, TheServersClockCountsWhileTheGameIsAway) {
  Timer &down = Make("down"), &up = Make("up", ETimerType::COUNT_UP), &idle = Make("idle");
  game.In([&] {
    for (Timer* timer : {&down, &up}) timer->DurationInSec(30).StartTimer();
  });
  Away(25);
  EXPECT_EQ(down.GetTick(), 5);
  EXPECT_EQ(up.GetTick(), 25);
  EXPECT_EQ(idle.GetTick(), 0);
  // Both pass their 30 seconds while the game is away, and the end must still be reported, just
  // once, after the return.
  Away(60);
  game.Play(1.1);
  EXPECT_EQ(Heard(down), 1);
  EXPECT_EQ(Heard(up), 1);
}

TEST_F(Timers, ARunningTimerIsTakenUpAgainFromItsFile) {
  Timer& before = Make("spin");
  game.In([&] {
    before.DurationInSec(100).StartTimer();
    // The object goes without its timer being stopped, so the saved state stays behind for the
    // next one of that name.
    before.Object().DestroyNow();
  });
  loop.Advance(40);
  Timer& after = Make("spin");
  // The saved countdown wins over the 7 seconds asked for here: the whole stays 100, and 100 - 40
  // = 60 are left.
  EXPECT_TRUE(game.In([&] { return after.DurationInSec(7).IsValidTimer(); }));
  game.In([&] { after.StartTimer(); });
  EXPECT_EQ(after.TotalDuration(), 100);
  EXPECT_EQ(after.GetTick(), 60);
  Timer& other = Make("never saved");
  EXPECT_FALSE(game.In([&] { return other.IsValidTimer(); }));
}

TEST_F(Timers, ACountdownOfTheServersClockWaitsUntilThatIsKnown) {
  struct {
    TimeManagement* clock;
    GlobalTimer* timer;
    Hearer* hearer;
  } made = game.In([] {
    SceneObject& object = *SceneObject::Make(Of<Stage>().Scene(), "timer");
    return decltype(made){&object.Add<TimeManagement>(), &object.Add<GlobalTimer>(), &object.Add<Hearer>()};
  });
  auto& [clock, timer, hearer] = made;
  auto finished = [&] { return Handler(hearer, &Hearer::Hear); };
  game.In([&] { timer->StartTimer(5, finished(), "offer"); });
  game.Play(20);
  EXPECT_EQ(hearer->heard, 0);
  // By the server's clock only two seconds have passed.
  game.In([&] { clock->SyncLocalTime(double(loop.UtcMilliseconds()) - 18'000); });
  // At the sync 5 - 2 = 3 seconds were left, and after these two there is still one.
  game.Play(2);
  EXPECT_EQ(hearer->heard, 0);
  EXPECT_TRUE(timer->GetIsTimerRunning());
  game.In([&] { timer->StopGlobalTimer(); });
  game.Play(10);
  EXPECT_EQ(hearer->heard, 0);
  // The end passed while the timer was stopped, so resuming reports it at once to the handler
  // given here. A name that was never saved counts as finished too.
  EXPECT_TRUE(game.In([&] { return timer->ResumeTimer("offer", finished()); }));
  EXPECT_EQ(hearer->heard, 1);
  EXPECT_TRUE(game.In([&] { return timer->ResumeTimer("never saved", finished()); }));
  EXPECT_EQ(hearer->heard, 2);
}

}  // namespace
