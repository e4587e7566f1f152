#include <gtest/gtest.h>

#include "engine/draw/Canvas.h"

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
  for (int y : {30, 70})
    for (int x : {30, 70}) seen += target.Picture().Pixels()[y * kSide + x] ? '#' : '.';
  return seen;
}

}  // namespace

TEST(Pictures, EveryKindFillsFromEverySide) {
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
    EXPECT_EQ(pixels[5 * kSide + 5], 0u);
    EXPECT_EQ(pixels[95 * kSide + 95], 0u);
    EXPECT_EQ(pixels[50 * kSide + 2], 0xFFFFFFFF);
    EXPECT_EQ(pixels[50 * kSide + 50], 0xFFFFFFFF);
  }
}
