/*
 * Draws pictures into memory and compares single pixels or whole images with what they should
 * show. Canvas is tested through a MemoryTarget, first with fills, corners and smaller copies,
 * then with drawings that an outside tool bakes from SVG into ArtStore's folder. The last two
 * tests give the same random shapes to two ways of drawing and ask for equal pixels: MemoryScreen
 * against a whole drawing, and CardTarget on an SDL renderer against memory. Canvas counts y
 * upwards, while the rows of a picture run downwards.
 */
#include <gtest/gtest.h>

#include <random>

#include "base/Files.h"
#include "engine/Engine.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/CardTarget.h"
#include "engine/draw/MemoryScreen.h"
#include "tests/TestFolder.h"

using namespace std::literals;

namespace {

constexpr int kSide = 100;

// A white picture that is stretched, nine-sliced or tiled over the whole canvas.
std::shared_ptr<Art> White(bool sliced) {
  auto texture = std::make_shared<Texture>(20, 20);
  std::fill_n(texture->Own(), 400, 0xFFFFFFFF);
  auto art = Art::From(texture, "white");
  if (sliced) std::fill_n(art->slice, 4, 5.f);
  return art;
}

// Which of the four quarters show, as "##" for the upper two and ".." for the lower ones.
std::string Quarters(const Art& art, const PictureLook& look) {
  MemoryTarget target(kSide, kSide);
  Canvas canvas(target, {kSide, kSide});
  canvas.Picture(art, {}, {0, 0, kSide, kSide}, look);
  std::string seen;
  // The points lie well away from the centre lines and from the edges. Even a corner of 50, which
  // turns the square into a circle, keeps them: (30, 30) is about 28 from the centre.
  for (int y : {30, 70})
    for (int x : {30, 70}) seen += target.Picture().Pixels()[y * kSide + x] ? '#' : '.';
  return seen;
}

}  // namespace

TEST(Pictures, EveryKindFillsFromEverySide) {
  // The ring starts at the top and goes clockwise: a quarter shows the upper right, a half the
  // right side, three quarters all but the upper left.
  const std::pair<PictureLook, const char*> cases[] = {
      {{.fill = FillKind::FromLeft, .amount = 0.5f}, "#.#."},
      {{.fill = FillKind::FromRight, .amount = 0.5f}, ".#.#"},
      {{.fill = FillKind::FromTop, .amount = 0.5f}, "##.."},
      {{.fill = FillKind::FromBottom, .amount = 0.5f}, "..##"},
      {{.fill = FillKind::Ring, .amount = 0.25f}, ".#.."},
      {{.fill = FillKind::Ring, .amount = 0.5f}, ".#.#"},
      {{.fill = FillKind::Ring, .amount = 0.75f}, ".###"},
      {{.fill = FillKind::Ring, .amount = 1}, "####"},
      {{.fill = FillKind::FromTop, .amount = 0}, "...."},
      {{.corner = 50, .fill = FillKind::FromTop, .amount = 0.5f}, "##.."},
  };
  for (auto [look, seen] : cases)
    for (int kind : {0, 1, 2}) {  // plain, nine-sliced, tiled
      look.tiled = kind == 2;
      EXPECT_EQ(Quarters(*White(kind == 1), look), seen)
          << NameOf(look.fill) << " " << look.amount << " " << kind;
    }
}

TEST(Pictures, RoundCornersAreLeftOut) {
  for (bool sliced : {false, true}) {
    MemoryTarget target(kSide, kSide);
    Canvas canvas(target, {kSide, kSide});
    canvas.Picture(*White(sliced), {}, {0, 0, kSide, kSide}, {.corner = 50});
    const uint32_t* pixels = target.Picture().Pixels();
    // (5, 5) lies about 64 from the centre of a circle with radius 50 and is left out, while (2,
    // 50) below lies 48 away and is covered.
    EXPECT_EQ(pixels[5 * kSide + 5], 0u);
    EXPECT_EQ(pixels[95 * kSide + 95], 0u);
    EXPECT_EQ(pixels[50 * kSide + 2], 0xFFFFFFFF);
    EXPECT_EQ(pixels[50 * kSide + 50], 0xFFFFFFFF);
  }
}

TEST(Pictures, PlainRectanglesHaveSoftRoundCorners) {
  for (float corner : {7.f, 30.f, 50.f}) {
    SCOPED_TRACE(corner);
    MemoryTarget target(kSide, kSide);
    Canvas(target, {kSide, kSide}).Rectangle({}, {0, 0, kSide, kSide}, {1, 1, 1, 1}, corner);
    const uint32_t* pixels = target.Picture().Pixels();
    EXPECT_EQ(pixels[0], 0u);
    EXPECT_EQ(pixels[50 * kSide + 50], 0xFFFFFFFF);
    auto isSoft = [](uint32_t pixel) { return pixel != 0 && pixel != 0xFFFFFFFF; };
    // Counts the partly covered pixels of all four corners together; a hard edge would give none.
    EXPECT_GT(std::count_if(pixels, pixels + kSide * kSide, isSoft), corner);
  }
}

TEST(Pictures, AFileIsDecodedWhenItIsFirstDrawnAndHasSmallerCopies) {
  Texture drawn(64, 30);
  // Two black columns, then two white ones. At a quarter of the width four columns fall into one
  // pixel: (0 + 0 + 255 + 255) / 4 is 127.5.
  for (int i = 0; i < 64 * 30; ++i) drawn.Own()[i] = i % 64 / 2 % 2 ? 0xFFFFFFFF : 0xFF000000;  // stripes
  auto art = Art::FromBytes(drawn.ToPng(), "stripes");
  ASSERT_TRUE(art);
  EXPECT_EQ(art->size, (Vec2{64, 30}));
  EXPECT_TRUE(art->copies.empty());
  MemoryTarget target(kSide, kSide);
  Canvas canvas(target, {kSide, kSide});
  canvas.Picture(*art, {}, {0, 0, 16, 8});
  ASSERT_EQ(art->copies.size(), 3u);
  // Canvas has its zero at the bottom, so a picture 8 high fills rows 92 to 99 here. Grey is the
  // same in each colour, so the lowest byte will do.
  uint32_t inside = target.Picture().Pixels()[96 * kSide + 8] & 255;
  EXPECT_NEAR(inside, 127, 2) << "a quarter of the size has grey for its stripes";
  EXPECT_FALSE(Art::FromBytes("no picture", "none"));
}

// The first bytes say it, before anything is unpacked.
TEST(Pictures, OneThatIsTooLargeIsLeftAlone) {
  std::string png = Texture(64, 30).ToPng();
  std::string jpeg = "\xFF\xD8\xFF\xE0\0\4..\xFF\xC0\0\21\10\0\36\0\100\3......"s;
  for (auto& [bytes, width] : {std::pair(png, 16), {jpeg, 15}}) {
    EXPECT_EQ(Texture::SizeOf(bytes), (Vec2{64, 30}));
    std::string large = bytes;
    // The index is that of the highest byte of the width. 'Z' is 90, so the four-byte width of the
    // PNG becomes about 1.5 billion.
    large[size_t(width)] = 'Z';
    EXPECT_FALSE(Texture::SizeOf(large));
  }
}

// A green drawing, as the game finds it after the build.
struct Baked : testing::Test {
  // Writes an SVG, has the tool turn the folder "from" into "to" and points ArtStore at the
  // result, where the art is found by its path without the ending. The size goes in as plain
  // attributes, so a test can add others such as data-rim.
  std::shared_ptr<const Art> Bake(const std::string& size) {
    Files::Write(folder + "/from/a/green.svg",
                 "<svg xmlns='http://www.w3.org/2000/svg' " + size +
                     "><rect width='100%' height='100%' fill='#00ff00'/></svg>");
    EXPECT_EQ(
        std::system(
            ("\"" + Engine::Folder() + "/varnel-bake\" " + (folder + "/from ") + (folder + "/to")).c_str()),
        0);
    ArtStore::SetFolder(folder + "/to");
    return ArtStore::Find("a/green");
  }
  // ArtStore's folder is set for the whole program, so later tests need the usual one back. This
  // runs before the member folder is destroyed.
  ~Baked() override { ArtStore::SetFolder(Engine::Folder() + "/art"); }
  TestFolder folder;
};

TEST_F(Baked, OneWiderThanAPage) {
  auto ground = Bake("width='3000' height='60'");
  ASSERT_TRUE(ground);
  MemoryTarget target(3000, 60);
  Canvas(target, {3000, 60}).Picture(*ground, {}, {0, 0, 3000, 60});
  for (int x : {0, 1500, 2999}) EXPECT_EQ(target.Picture().Pixels()[30 * 3000 + x], 0xFF00FF00) << x;
}

TEST_F(Baked, OneThatReachesBeyondItsRectangle) {
  auto art = Bake("width=\"40\" height=\"40\" data-rim=\"12\"");
  ASSERT_TRUE(art);
  // The rim of 12 is taken off on each side: 40 - 24 is 16. Drawn 32 wide from 34, the scale is 2
  // and the rim reaches 24 further, from 10 to 90. So 15 lies in the rim and 5 beyond it.
  EXPECT_EQ(art->size, (Vec2{16, 16}));
  for (float corner : {0.f, 1.f}) {
    MemoryTarget target(kSide, kSide);
    Canvas(target, {kSide, kSide}).Picture(*art, {}, {34, 34, 32, 32}, {.corner = corner});
    auto at = [&](int x) { return target.Picture().Pixels()[50 * kSide + x]; };
    EXPECT_EQ(at(50), 0xFF00FF00);
    EXPECT_EQ(at(15), corner > 0 ? 0 : 0xFF00FF00) << "round corners cut it off";
    EXPECT_EQ(at(5), 0u);
  }
}

TEST_F(Baked, APageIsKeptAsLongAsSomebodyShowsItAndComesBack) {
  auto art = Bake("width='40' height='40'");
  std::weak_ptr<const Texture> page = art->Copies()[0].page;
  ArtStore::Tidy();
  EXPECT_FALSE(page.expired());
  art.reset();
  ArtStore::Tidy();
  EXPECT_TRUE(page.expired());
  EXPECT_TRUE(ArtStore::Find("a/green")->Copies()[0].page);
}

// Shapes come, go, change their places and their order; what is drawn in parts is what a whole drawing shows.
TEST(Pictures, AScreenDrawsOnlyWhatHasChanged) {
  constexpr int kWide = 300;
  // A fixed seed and a plain remainder give the same numbers with each standard library, which the
  // library's distributions don't promise.
  std::mt19937 random(2);
  auto upTo = [&](int most) { return int(random() % unsigned(most)); };
  std::vector<std::shared_ptr<Texture>> textures;
  for (int side : {20, 40, 90}) {
    textures.push_back(std::make_shared<Texture>(side, side));
    for (int i = 0; i < side * side; ++i)
      textures.back()->Own()[i] = side == 40 || upTo(3) ? 0xFF000000 | random() >> 8 : 0x40102030;
  }
  struct Shape {
    Texture* texture;
    Vec2 at, size;
    float lean;
    Color tint;
  };
  auto shape = [&] {
    auto part = [&] { return float(upTo(100)) / 100; };
    return Shape{textures[size_t(upTo(3))].get(),
                 {float(upTo(kWide)) - 40 + part(), float(upTo(kWide)) - 40},
                 {float(upTo(120) + 5), float(upTo(120) + 5)},
                 float(upTo(2) * upTo(30)),
                 upTo(2) ? Color{} : Color{part(), part(), part(), 1}};
  };
  std::vector<Shape> shapes;
  for (int i = 0; i < 40; ++i) shapes.push_back(shape());
  auto draw = [&](DrawTarget& target) {
    target.SetClip(0, 0, kWide, kWide);
    const Corner all[] = {{{0, 0}, {}}, {{kWide, 0}, {}}, {{kWide, kWide}, {}}, {{0, kWide}, {}}};
    target.Fill(nullptr, all, 4, {0.2f, 0.1f, 0.4f, 1});
    for (size_t i = 0; i < shapes.size(); ++i) {
      auto& [texture, at, size, lean, tint] = shapes[i];
      // The clip belongs to a position in the list, so swapping or erasing shapes can bring one
      // under another clip.
      if (i == 20) target.SetClip(30, 50, 200, 260);
      float side = float(texture->width);
      const Corner corners[] = {{at, {}},
                                {at + Vec2{size.x, lean}, {side, 0}},
                                {at + Vec2{size.x - lean, size.y + lean}, {side, side}},
                                {at + Vec2{-lean, size.y}, {0, side}}};
      target.Fill(texture, corners, 4, tint);
    }
  };

  MemoryScreen screen(kWide, kWide);
  for (int round = 0; round < 100; ++round) {
    screen.Show(draw);
    MemoryTarget whole(kWide, kWide);
    draw(whole);
    ASSERT_TRUE(
        std::equal(whole.Picture().Own(), whole.Picture().Own() + kWide * kWide, screen.Picture().Own()))
        << "round " << round;
    EXPECT_TRUE(screen.Show(draw).empty());
    for (int i = upTo(4); i >= 0; --i) {
      size_t which = size_t(upTo(int(shapes.size())));
      if (upTo(3)) shapes[which] = shape();
      if (upTo(8) == 0) std::swap(shapes[which], shapes.front());
      // Shapes go less often than they come, one in eight against one in six. The list must not
      // run empty, as upTo(0) would divide by zero.
      if (upTo(8) == 0) shapes.erase(shapes.begin() + long(which));
      if (upTo(6) == 0) shapes.push_back(shape());
    }
  }
  shapes = {{textures[0].get(), {100, 100}, {20, 20}, 0, {}}};
  screen.Show(draw);
  shapes[0].at.x += 2;
  // The box joins the old place, 100 to 120, with the new one, 102 to 122.
  EXPECT_EQ(screen.Show(draw), (std::vector<Box>{{100, 100, 122, 120}}));
}

// A card gets the shapes in another order, cut to size and from shared pages.
TEST(Pictures, OnACardTheSameCoversTheSame) {
  constexpr int kWide = 300;
  MemoryTarget memory(kWide, kWide);
  Texture shown(kWide, kWide);
  // The surface works on shown's own pixels, so shown must outlive it and can be compared directly
  // at the end.
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(shown.Own(), kWide, kWide, 32, kWide * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
  {
    CardTarget card(renderer);
    std::vector<std::unique_ptr<Texture>> textures;
    for (int side : {100, 101, 102, 300, 301, 302}) {
      textures.push_back(std::make_unique<Texture>(side, side));
      // At most 302 * 0x2345, about 2.7 million, is added, which doesn't reach the alpha byte.
      // Each texture thus has one opaque colour of its own.
      std::fill_n(textures.back()->Own(), side * side, 0xFF000000 + uint32_t(side) * 0x2345);
    }
    for (DrawTarget* target : {static_cast<DrawTarget*>(&memory), static_cast<DrawTarget*>(&card)}) {
      // Started anew with the same seed, so both targets get the same clips and shapes.
      std::mt19937 random(1);
      auto upTo = [&](int most) { return int(random() % unsigned(most)); };
      for (int i = 0; i < 400; ++i) {
        int left = upTo(200), top = upTo(200);
        if (i % 20 == 0) target->SetClip(left, top, left + 100, top + 100);
        float x = float(upTo(kWide)), y = float(upTo(kWide)), w = float(upTo(90) + 1),
              h = float(upTo(90) + 1);
        auto& texture = *textures[size_t(upTo(6))];
        float side = float(texture.width);
        const Corner corners[] = {
            {{x, y}, {}}, {{x + w, y}, {side, 0}}, {{x + w, y + h}, {side, side}}, {{x, y + h}, {0, side}}};
        target->Fill(&texture, corners, 4, {});
      }
    }
    // SDL may hold commands back until the flush, so both calls must come before the pixels are
    // read. The braces end card before its renderer is destroyed.
    card.Finish();
    SDL_RenderFlush(renderer);
  }
  SDL_DestroyRenderer(renderer);
  SDL_FreeSurface(surface);
  EXPECT_TRUE(std::equal(shown.Own(), shown.Own() + kWide * kWide, memory.Picture().Own()));
}
