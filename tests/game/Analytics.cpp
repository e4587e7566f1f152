/*
 * Checks the JSON lines that the game writes to its event and crash files, and the coarse ranges
 * in which amounts are told. The fixture's tests act inside the running game and then read the
 * last line of a file back from its data folder; the table at the end needs no game.
 */
#include <gtest/gtest.h>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/core/Stage.h"
#include "net/Currencies.h"
#include "phone/AnalyticsService.h"
#include "tests/driver/Driver.h"

// What the game tells of itself.
namespace {

struct Analytics : testing::Test {
  Analytics() { game.Play(0.1); }
  // The last line of a file of reports.
  Json Last(const char* file) {
    // Trimming drops the final line break, so the last piece is the last report and not an empty
    // one. A line that can't be parsed becomes an empty Json.
    auto lines = Split(std::string(Trim(Files::Read(game.Data() + file).value_or(""))), '\n');
    return Json::Parse(lines.back()).value_or(Json());
  }
  Driver game{{.open = "Night"}};
};

TEST_F(Analytics, AnEventIsALineWithItsParameters) {
  using enum ANALYTIC_EVENTS;
  auto events = [&](auto&& tell) {
    game.In(tell);
    return Last("/analytics.jsonl");
  };
  Json told = events(
      [] { FirebaseAnalyticEvents::LogEvent(ftue, FTUE_PARAMETERS::ftue_login_guest, "ftue_events"); });
  EXPECT_EQ(told["event"].Text(), "ftue");
  EXPECT_EQ(told["parameters"].Dump(), R"({"ftue_events":"ftue_login_guest"})");
  told = events([] {
    FirebaseAnalyticEvents::LogEvent(out_of_currency, InsufficientCurrencyType::Gems, Options::PlayLudo);
  });
  EXPECT_EQ(told["parameters"].Dump(), R"({"out_of_currency":"out_of_gems_tap_ludo"})");
  told = events([] {
    // The amount is told twice: 3 falls into 3-5, which is joined to the key event, and value
    // keeps it exact.
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(gems_spend, GameEconomyKeyEvents::gift_chat, 3);
  });
  EXPECT_EQ(told["parameters"].Dump(), R"({"gems_spend":"gift_chat_3-5","value":3})");
}

TEST_F(Analytics, AFailureIsReportedWithWhatWasRunning) {
  game.In([] {
    auto stage = &Of<Stage>();
    // Thrown after a frame and not inside In, so the game's own loop has to catch and report it.
    stage->AfterFrame(
        [] { throw std::runtime_error("ana@example.com has lost 3f9c1b7de20a4458b6c1 at home"); });
  });
  game.Play(0.2);
  std::string error = Last("/crashes.jsonl")["error"].Text();
  // The mail address and the long hex word both become dots, while the words around them survive.
  EXPECT_NE(error.find(" failed: ... has lost ... at home"), std::string::npos) << error;
}

TEST_F(Analytics, ReportsBeginAnewWhenTheyHaveGrownLong) {
  std::string file = game.Data() + "/analytics.jsonl";
  Files::Write(file, std::string(1'100'000, '\n'));
  game.In([] { FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::tap, "1_tap_bank"); });
  EXPECT_LT(Files::Read(file)->size(), 200u);
  EXPECT_EQ(Last("/analytics.jsonl")["event"].Text(), "tap");
}

TEST(AnalyticsKeys, AmountsAreToldRoughly) {
  // Upper bounds are inclusive: 500 coins are still 0-500, and 501 begin the next range. An amount
  // below zero is told as 0.
  struct {
    int64_t amount;
    const char *coins, *gems;
  } cases[] = {{-5, "0", "0"},
               {2, "0-500", "0-2"},
               {3, "0-500", "3-5"},
               {500, "0-500", "101-500"},
               {501, "501-1500", "501-1500"},
               {30'000, "15001-45000", "10001-30000"},
               {30'001, "15001-45000", "30001+"},
               {2'000'000, "1000001-2000000", "30001+"},
               {2'000'001, "2000001+", "30001+"}};
  for (auto& c : cases) {
    EXPECT_EQ(FirebaseAnalyticEvents::GameEconomyCoinRange(c.amount), c.coins);
    EXPECT_EQ(FirebaseAnalyticEvents::GameEconomyGemsRange(c.amount), c.gems);
  }
}

}  // namespace
