/*
 * Sends sample records through JSON and back, then feeds the reader text of the wrong kind, cut
 * short or damaged. Item holds one field of each supported shape and inherits Price, so a single
 * round trip covers them together. The tests share no state but the log level, which the last one
 * lowers and sets back to Info.
 */
#include <gtest/gtest.h>

#include <random>

#include "base/Log.h"
#include "base/Record.h"

// The gap between 0 and 4 gives the tests a number, 3, that belongs to no mood.
enum class Mood { Calm, Gift = 4 };
ENUM_NAMES(Mood, Calm, Gift)

namespace {

struct Price {
  int coins = 5;
  float part = 0.1f;
  RECORD(coins, part)
};
struct Item : Price {
  std::string name = "die";
  Mood mood = Mood::Calm;
  std::optional<int> level;
  std::shared_ptr<Price> sale;
  std::vector<Price> prices;
  std::vector<bool> switches{false, false};
  std::map<std::string, long> counts;
  Json extra;
  RECORD_BESIDE(Price, name, mood, level, sale, prices, switches, counts, extra)
};

TEST(Records, GoToJsonAndBack) {
  Item item;
  item.level = 3;
  item.prices = {{1, 2}, {}};
  item.counts["six"] = 1L << 40;
  item.extra = Json::MakeObject({{"a", 1.5}});
  // The base's fields come first, the null sale is left out altogether, and 1L << 40 shows that
  // counts keep more than 32 bits.
  EXPECT_EQ(
      ToJson(item),
      R"({"coins":5,"part":0.1,"name":"die","mood":0,"level":3,"prices":[{"coins":1,"part":2},{"coins":5,"part":0.1}],)"
      R"("switches":[false,false],"counts":{"six":1099511627776},"extra":{"a":1.5}})");
  EXPECT_TRUE(Same(FromJson<Item>(ToJson(item)), item));
}

TEST(Records, TakeWhatThereIsAndKeepTheRest) {
  Item item;
  item.level = 2;
  EXPECT_TRUE(ReadJson(
      R"({"coins":"12","mood":4,"name":7,"unknown":{},"prices":"none","sale":{"coins":1},"level":null})",
      item));
  EXPECT_EQ(item.coins, 12) << "a quoted number";
  EXPECT_EQ(item.mood, Mood::Gift);
  EXPECT_EQ(item.name, "7");
  EXPECT_TRUE(item.prices.empty());
  EXPECT_EQ(item.sale->coins, 1);
  EXPECT_FALSE(item.level);
  EXPECT_EQ(item.part, 0.1f);
  // An unknown number doesn't fail the read: the mood stays as the read before left it.
  EXPECT_TRUE(ReadJson(R"({"mood":3})", item));
  EXPECT_EQ(item.mood, Mood::Gift) << "no mood has that number";
  for (const char* broken : {"", "{", "[1]", "7", "{\"coins\":}", "\xff\xfe", "nul"}) {
    EXPECT_FALSE(ReadJson(broken, item)) << broken;
    EXPECT_EQ(item.coins, 12);
  }
}

TEST(Records, EnumerationsKnowTheirNames) {
  EXPECT_EQ(NameOf(Mood::Gift), "Gift");
  EXPECT_EQ(EnumFrom<Mood>("Gift"), Mood::Gift);
  EXPECT_FALSE(EnumFrom<Mood>("gift"));
  EXPECT_EQ(AllOf<Mood>().size(), 2u);
}

TEST(Json, LookingUpNeverFails) {
  Json json = *Json::Parse(R"({"a":{"b":[1,"2",null,9e99]},"a2":"x\ny\u00e9\ud83d\ude00"})");
  EXPECT_EQ(json["a"]["b"][1].Int(), 2);
  // 9e99 is beyond an int, so the fallback comes back.
  EXPECT_EQ(json["a"]["b"][3].Int(-1), -1);
  EXPECT_EQ(json["no"]["b"][7].Int(-1), -1);
  EXPECT_EQ(json["a2"].Text(), "x\nyé😀");
  EXPECT_EQ(Json::Parse(json.Dump()), json);
}

TEST(Json, DamagedTextIsRefusedAndNeverHarms) {
  Log::SetLevel(Log::Level::None);
  // So deep a nesting must end in a refusal, not in an exhausted stack.
  EXPECT_FALSE(Json::Parse(std::string(100000, '[')));
  std::string good = R"({"coins":1,"prices":[{"coins":2}],"name":"\u00e9","extra":[1,2.5e3,true]})";
  // The fixed seed makes each run try the same texts.
  std::mt19937 random(1);
  for (int i = 0; i < 20000; ++i) {
    std::string text = good;
    for (int changes = 1 + random() % 4; changes > 0; --changes)
      text[random() % text.size()] = char(random());
    Item item;
    // One to four bytes were changed; the cut then leaves anything from nothing to the whole text.
    // No result is expected, just that reading returns.
    ReadJson(text.substr(0, random() % (text.size() + 1)), item);
  }
  Log::SetLevel(Log::Level::Info);
}

}  // namespace
