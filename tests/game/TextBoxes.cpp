/*
 * Lays out awkward texts with TextLayout and checks the pieces, lines and sizes that come back,
 * then draws with damaged fonts and odd scales on a Canvas in memory. The fixture opens a game
 * first, because the layouts need its fonts. The tests with random bytes, damaged fonts and tiled
 * pictures expect no particular result: they pass by running to their end.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Random.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/MemoryTarget.h"
#include "tests/driver/Driver.h"

namespace {

class TextBoxes : public testing::Test {
 protected:
  // Every piece of it lies between the sides of its box.
  static void ExpectInside(const TextRequest& request) {
    auto layout = TextLayout::Make(request);
    for (auto& piece : layout->pieces) {
      // The slack of 0.6 on either side keeps small differences of rounding from failing a text
      // that fits.
      EXPECT_GE(piece.place.x, -0.6f) << request.text;
      EXPECT_LE(piece.place.x + piece.width, request.width + 0.6f) << request.text;
    }
  }
  Driver game{{.open = "Night"}};  // brings the fonts
};

TEST_F(TextBoxes, WhatStandsTogetherWithoutASpaceStaysInItsBox) {
  // Emoji, Arabic, Devanagari and Latin letters meet here without a space, or markup cuts a word
  // in two, so a line may have to break where there is no gap between words.
  const char* cases[] = {
      "Maximiliana😀😀😀😀😀😀",
      "Guest24212مرحبابكمجميعا",
      "नमस्तेदोस्तोंWelcomeBack",
      "A fine match, Maximiliana😀😀😀😀😀",
      "<color=#FF0000>Constant</color>inopolitan",
      "خوشآمدیدVarnelخوشآمدید",
  };
  for (const char* text : cases)
    for (bool rightToLeft : {false, true})
      for (float smallest : {0.f, 16.f})
        ExpectInside({.text = text,
                      .width = 240,
                      .height = 60,
                      .smallest = smallest,
                      .markup = true,
                      .rightToLeft = rightToLeft});
}

TEST_F(TextBoxes, AWordOfTwoColoursIsNotBrokenWhereItHasRoom) {
  auto layout = TextLayout::Make(
      {.text = "one two <color=#FF0000>thr</color>ee", .style = {.size = 40}, .width = 170, .markup = true});
  // "three" consists of two pieces, "thr" and "ee". The line has to break before the whole word,
  // so both pieces stand at the same height on the second line.
  EXPECT_EQ(layout->lines, 2);
  EXPECT_EQ(layout->pieces.back().text, "ee");
  EXPECT_EQ(layout->pieces[layout->pieces.size() - 2].place.y, layout->pieces.back().place.y);
}

TEST_F(TextBoxes, NoLastWordStandsAloneInTheMiddle) {
  TextRequest request{.text = "If you leave now, the match is lost."};
  request.width = TextLayout::Make(request)->size.x - 1;  // all but the last word, in any typeface
  // Without an align of its own the request is centred. Set from the start, the last word falls
  // alone onto a new line at x 0; centred, the same number of lines must be filled more evenly,
  // with the widest below three quarters of the other's.
  auto inMiddle = TextLayout::Make(request);
  request.align = TextAlign::Start;
  auto asItComes = TextLayout::Make(request);
  EXPECT_EQ(asItComes->pieces.back().place.x, 0) << "or the sentence says nothing";
  EXPECT_EQ(inMiddle->lines, asItComes->lines);
  EXPECT_LT(inMiddle->size.x, 0.75f * asItComes->size.x);
}

TEST_F(TextBoxes, NumbersNamesAndChatReadAsTheyWereMeantInEveryLanguage) {
  struct Case {
    const char *text, *leftmost;
    bool rightToLeft;
  } cases[] = {{"+25", "+", true},          {"12 / 20", "12", true}, {"Well played!", "W", true},
               {"احصل على +25", "+", true}, {"أحسنت!", "!", false},  {"مرحبا Ada!", "!", true},
               {"Ada: مرحبا", "A", false},  {"Ada مرحبا", "م", true}};
  // The flag alone doesn't settle the order: "Well played!" still begins with W on the left when
  // it is set, while the Arabic word has its "!" there when it is not.
  for (auto& [text, leftmost, rightToLeft] : cases) {
    auto layout = TextLayout::Make({.text = text, .rightToLeft = rightToLeft});
    EXPECT_TRUE(layout->pieces.front().text.starts_with(leftmost)) << text << " is seen from the left";
  }
}

TEST_F(TextBoxes, AnyBytesCanBeSet) {
  // A fixed seed gives the same bytes in each run, so a failure can be repeated. The texts are 1
  // to 30 bytes long, as the loop below also runs for k = 0.
  Random random(3);
  for (int i = 0; i < 300; ++i) {
    std::string bytes;
    for (int k = random.Below(30); k >= 0; --k) bytes += char(random.Below(256));
    TextLayout::Make({.text = bytes, .width = 200, .height = 60, .smallest = 16, .markup = i % 2 == 0});
  }
}

TEST_F(TextBoxes, DamagedFontsLeaveTheGameRunning) {
  std::string whole = Engine::Folder() + "/fonts", damaged = game.Data() + "/fonts";
  Random random(5);
  for (int i = 0; i < 12; ++i) {
    for (auto& name : Files::List(whole)) {
      if (!name.ends_with(".ttf") || name == "NotoEmoji.ttf") continue;
      std::string bytes = *Files::Read(whole + "/" + name);
      // Up to 200 bytes are overwritten in each font, and about one font in three is then cut to
      // less than 2000 bytes.
      for (int k = 0; k < 200; ++k) bytes[size_t(random.Below(int(bytes.size())))] = char(random.Below(256));
      if (random.Below(3) == 0) bytes.resize(size_t(random.Below(2000)));
      Files::Write(damaged + std::to_string(i) + "/" + name, bytes);
    }
    Fonts::SetFolder(damaged + std::to_string(i));
    MemoryTarget target(400, 100);
    Canvas canvas(target, {400, 100});
    // The round's number makes each text a new one, so a layout kept from the round before
    // couldn't answer for it.
    TextRequest request{.text = "Varnel ورنل वर्नेल " + std::to_string(i), .width = 400, .height = 100};
    canvas.Text(*TextLayout::Make(request), request.style, {}, {0, 100});
  }
  // The folder is set for the whole program, so the sound fonts must be put back for the tests
  // that follow.
  Fonts::SetFolder(whole);
}

TEST_F(TextBoxes, APictureIsTiledWhateverItsScale) {
  MemoryTarget target(100, 100);
  Canvas canvas(target, {100, 100});
  Art art = *Art::From(std::make_shared<Texture>(10, 10), "tile");
  // If a tile's side were taken as 10 × 1e-6, the box would need ten million of them in a row;
  // zero and negative scales would never fill it.
  for (float scale : {1.f, 0.f, -1.f, 1e-6f})
    canvas.Picture(art, {}, {0, 0, 100, 100}, {.tiled = true, .sliceScale = scale});
}

}  // namespace
