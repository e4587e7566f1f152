/*
 * Writes preferences in an older Base64 form into the protected store, has them converted by
 * copying the "Services" template into the scene, and reads them back. A second round shows that
 * the conversion runs once only.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "tests/driver/Driver.h"

namespace {

TEST(OldPreferences, BecomePlainValuesOnce) {
  Driver game({.open = "Night"});
  game.In([] {
    auto& store = Of<Device>().Protected();
    auto old = [](const char* value) { return ToBase64(value); };
    auto convert = [] { Of<Templates>().Copy("Services", Of<Stage>().Scene()); };
    // Removed so that the first convert() does its work; it isn't removed before the second, so
    // the later "13" stays encoded.
    store.Delete("HasReplacedAllOldKeysPref");
    store.Set("CompWin", old("12"));
    store.Set("MUSIC", old("1"));
    store.Set("SFX", old("2"));
    store.Set("OldId", old("\"abc\""));
    store.Set("_rateUs", old("\"no number\""));
    store.Set("CoinsToDeduct", 40);  // by an earlier attempt
    store.Set("CHAT", "");
    convert();
    EXPECT_EQ(store.GetInt("CompWin"), 12);
    EXPECT_TRUE(store.GetBool("MUSIC", false));
    EXPECT_FALSE(store.GetBool("SFX", true));
    EXPECT_EQ(store.GetText("OldId"), "abc");
    EXPECT_EQ(store.GetText("_rateUs"), old("\"no number\""));
    EXPECT_EQ(store.GetInt("CoinsToDeduct"), 40);

    store.Set("CompWin", old("13"));
    convert();
    EXPECT_EQ(store.GetText("CompWin"), old("13"));
  });
}

}  // namespace
