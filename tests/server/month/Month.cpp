#include "base/Milliseconds.h"
#include "server/Operator.h"
#include "tests/server/month/Evening.h"

namespace {

// MONTH_SEED, MONTH_DAYS: another month, or a longer one. MONTH_CURVE=1 prints what it was like.
int Given(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

struct Month : ServerTest {
  Month() : ServerTest(Who::New, uint64_t(Given("MONTH_SEED", 1))) {}
  void WaitUntil(int day, int hour) {
    int64_t then = begin + (day - 1) * Milliseconds::kDay + hour * Milliseconds::kHour;
    int64_t left = then - loop.UtcMilliseconds();
    EXPECT_GE(left, 0) << "the players' day " << day << " has too few hours";
    loop.Advance(double(left) / 1000);
  }
  // What the operator sends to all of them.
  void Order(const std::string& order) {
    std::string answer;
    for (Resident* who : all) EXPECT_TRUE(Operator(data, ASSETS).Do({order, who->playerId}, answer)) << answer;
  }

  const int64_t begin = loop.UtcMilliseconds();
  Resident daily{*this, {.name = "Every day", .looks = 3, .matches = 2}};
  Resident rare{*this, {.name = "Now and then", .everyDays = 3, .looks = 1, .matches = 2, .hasTimeForVideos = false}};
  Resident spender{*this,
                   {.name = "Spender",
                    .looks = 3,
                    .matches = 2,
                    .buysEachWeek = {"varnel.gems.4", "varnel.coins.3", "varnel.energy.2"}}};
  const std::vector<Resident*> all = {&daily, &rare, &spender};
};

TEST_F(Month, NobodyIsStuckOrBrokeAndTheBooksAgreeEachEvening) {
  constexpr int kHours[] = {8, 13, 19}, kLate = 23;
  const std::map<int, std::string> orders = {{3, "store-offer"}, {10, "treasure"}, {17, "free-coins"}};
  Curve curve;
  std::map<Resident*, int> levelsLastWeek;
  for (int day = 1; day <= Given("MONTH_DAYS", 30); ++day) {
    if (orders.contains(day)) Order(orders.at(day));
    for (int look = 0; look < int(std::size(kHours)); ++look) {
      WaitUntil(day, kHours[look]);
      for (Resident* who : all)
        if ((day - 1) % who->habit.everyDays == 0 && look < who->habit.looks) who->Look();
    }
    WaitUntil(day, kLate);
    for (Resident* who : all) {
      Audit(*server, *who);
      curve.Note(day, *server, *who);
    }
    ASSERT_FALSE(HasFailure()) << "on day " << day;
  }
  if (Given("MONTH_CURVE", 0))
    for (Resident* who : all) curve.Print(*server, *who);
}

}  // namespace
