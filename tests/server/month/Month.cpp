#include "app/eFTUEState.h"
#include "base/Milliseconds.h"
#include "server/Operator.h"
#include "tests/server/month/Evening.h"

// Weeks of the game as players of different kinds live them, beginning as newcomers: whatever is offered is
// taken, and each evening the books must agree.

namespace {

// For whoever plans the economy: MONTH_CURVE=1 prints what the month was like, MONTH_DAYS asks for a longer
// one, and MONTH_MATCHES says how many are played at each look.
int Given(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

constexpr int kLooks[] = {8, 13, 19}, kTogether = 21, kLate = 23;  // hours
// What the operator sends to everybody, by the day.
const std::map<int, std::string> kOrders = {{17, "free-coins"}};

struct Month : ServerTest {
  void Live(const std::vector<Resident*>& all) {
    for (int day = 1; day <= Given("MONTH_DAYS", 30); ++day) {
      LiveOneDay(day, all);
      if (day % 7 == 0) CheckWeek(all);
      ASSERT_FALSE(HasFailure()) << "on day " << day;
    }
    for (Resident* who : all) {
      // What is left then is the repair after a lost raid, which the police can put off for long.
      EXPECT_GE(curve.TutorialLevel(*who), int(eFTUEState::BuildFirstBuildingComplete)) << who->habit.name;
      if (Given("MONTH_CURVE", 0)) curve.Print(*server, *who);
    }
  }

 private:
  static bool Plays(const Resident& who, int day) { return (day - 1) % who.habit.everyDays == 0; }

  void LiveOneDay(int day, const std::vector<Resident*>& all) {
    auto order = kOrders.find(day);
    std::string answer;
    for (Resident* who : all) {
      if (order == kOrders.end()) break;
      EXPECT_TRUE(Operator(data, ASSETS).Do({order->second, who->playerId}, answer)) << answer;
    }
    for (int look = 0; look < int(std::size(kLooks)); ++look) {
      WaitUntil(day, kLooks[look]);
      for (Resident* who : all)
        if (Plays(*who, day) && look < who->habit.looks) who->Look();
    }
    if (all.size() > 1 && Plays(*all[1], day)) {
      WaitUntil(day, kTogether);
      Meet(*all[0], *all[1], day == 1);
    }
    WaitUntil(day, kLate);
    for (Resident* who : all) {
      if (!Plays(*who, day)) continue;  // even a look at their city would be a visit
      Audit(*server, *who);
      curve.Note(day, *server, *who);
    }
  }

  void Meet(Resident& one, Resident& other, bool isFirstTime) {
    one.Enter();
    other.Enter();
    if (isFirstTime) BecomeFriends(one, other);
    PlayWithFriend(one, other);
    one.Leave();
    other.Leave();
  }

  void CheckWeek(const std::vector<Resident*>& all) {
    int most = server->configuration.Map().cities.back().businesses.back().sequence * 5 * kTopLevel;
    for (Resident* who : all) {
      int before = std::exchange(levels[who], curve.Levels(*who));
      EXPECT_TRUE(levels[who] > before || before == most) << who->habit.name << " is stuck";
    }
  }

  void WaitUntil(int day, int hour) {
    int64_t then = begin + (day - 1) * Milliseconds::kDay + hour * Milliseconds::kHour;
    int64_t left = then - loop.UtcMilliseconds();
    EXPECT_GE(left, 0) << "day " << day << " has too few hours";
    loop.Advance(double(left) / Milliseconds::kSecond);
  }

  const int64_t begin = loop.UtcMilliseconds();
  Curve curve;
  std::map<Resident*, int> levels;  // a week ago
};

TEST_F(Month, OfOneWhoPlaysEveryDayAndAFriendWhoDoesNowAndThen) {
  Resident daily(*this, {.name = "Every day", .looks = 3, .matches = Given("MONTH_MATCHES", 2)});
  Resident rare(*this, {.name = "Now and then", .everyDays = 3, .matches = 2, .hasTimeForVideos = false});
  rare.invitedBy = &daily;
  Live({&daily, &rare});
}

TEST_F(Month, OfOneWhoSpendsALot) {
  Resident spender(*this, {.name = "Spender",
                           .looks = 3,
                           .matches = Given("MONTH_MATCHES", 2),
                           .buysEachWeek = {"varnel.gems.4", "varnel.coins.3", "varnel.energy.2"}});
  Live({&spender});
}

}  // namespace
