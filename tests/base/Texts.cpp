/*
 * Checks how texts are filled in, measured, cut and encoded, and how moments in milliseconds turn
 * into dates and back. Each expectation stands alone, and many use input at the edge of what is
 * valid, where the functions have to give a defined result instead of failing.
 */
#include <gtest/gtest.h>

#include "base/DateTime.h"
#include "base/Text.h"

namespace {

TEST(Text, ValuesAreFilledIn) {
  EXPECT_EQ(Fill("{0} of {1}, {{0}}", 3, "ten"), "3 of ten, {0}");
  EXPECT_EQ(Fill("{0:D2}:{1:00}s {2:N0} {3:0.0}", 7, 4, 1234567, 2.25), "07:04s 1,234,567 2.2")
      << "halves go to the even";
  EXPECT_EQ(Fill("{2} { {x} {0", 1), "{2} { {x} {0") << "a translator's slip never fails";
  EXPECT_EQ(Grouped(-1234), "-1,234");
}

TEST(Text, CharactersAreNeverHalved) {
  EXPECT_EQ(LengthInUnits("añ😀"), 4u);
  EXPECT_EQ(CutToUnits("añ😀", 3), "añ");
  // Each face takes two units and each joiner one, so 6 units would end in a joiner. The cut goes
  // back to 5.
  EXPECT_EQ(CutToUnits("👨‍👩‍👧", 6) + "*", "👨‍👩*");
  // The stray byte and both bytes of the unfinished character each become a replacement character.
  EXPECT_EQ(FromCodePoints(ToCodePoints("ok\xff\xe2\x82")), "ok\xef\xbf\xbd\xef\xbf\xbd\xef\xbf\xbd");
  EXPECT_EQ(CategoryOf(U'é'), "Ll");
  EXPECT_EQ(CategoryOf(U'😀'), "So");
  EXPECT_EQ(ToUpper("straße ñ жё"), "STRAßE Ñ ЖЁ");
}

TEST(Text, Base64GoesBothWays) {
  // The explicit length keeps the zero byte, which would otherwise end the literal.
  for (auto& bytes : std::vector<std::string>{"", "a", "ab", "abc", {"\0\xff\x10", 3}})
    EXPECT_EQ(FromBase64(ToBase64(bytes)), bytes);
  EXPECT_EQ(FromBase64("ab=c"), "");
  EXPECT_EQ(UrlDecode(UrlEncode("a b&ü=%")), "a b&ü=%");
}

TEST(DateTime, GoesByTheCalendar) {
  int64_t moment = DateTime::FromIso("2024-02-29T23:05:09.250Z");
  EXPECT_EQ(DateTime::Utc(moment).Shown("dddd d MMM yyyy, hh:mm tt"), "Thursday 29 Feb 2024, 11:05 PM");
  EXPECT_EQ(ToIso(moment), "2024-02-29T23:05:09.250Z");
  EXPECT_EQ(DateTime::Local(moment).AsLocal(), moment);
  EXPECT_EQ(DateTime::FromIso("yesterday"), 0);
}

}  // namespace
