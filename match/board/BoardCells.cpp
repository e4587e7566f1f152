/*
 * Lays out a board's pictures: yards first, then cells, the middle and the theme's corners.
 * Build() removes the old pictures and makes the new ones through Put(), which leaves the position
 * to OnScreen(), where cell coordinates become screen coordinates. PlaceOf() goes the same way for
 * tokens, so with equal turns tokens and cells line up.
 */
#include "match/board/BoardCells.h"

#include "app/ItemArt.h"
#include "match/rules/Track.h"

using namespace Track;

namespace {
constexpr int kCorners = 4;
constexpr float kCorner = 116, kToCorner = 484;  // what a theme lays on the board's corners
}  // namespace

std::pair<float, float> BoardCells::MiddleOfYard(EColor color) {
  constexpr std::pair<float, float> corners[] = {{2.5f, 2.5f}, {11.5f, 2.5f}, {11.5f, 11.5f}, {2.5f, 11.5f}};
  return corners[int(color) & 3];
}

// Each turn is a quarter against the clock, and y points down in cells but up on the screen. With
// one turn the place {2.5, 2.5} becomes {2.5, 11.5}, which gives (-4.5 * 66, -4.5 * 66) = (-297,
// -297), at the lower left.
Vec2 BoardCells::OnScreen(std::pair<float, float> place, int turns) {
  auto [x, y] = place;
  for (int i = 0; i < turns; ++i) std::tie(x, y) = std::make_pair(y, 2 * kMiddle - x);
  return {(x - kMiddle) * kCell, (kMiddle - y) * kCell};
}

Vec2 BoardCells::PlaceOf(EColor color, int token, int index, int turns) {
  return OnScreen(index == kBase ? BaseOf(color, token) : Track::PlaceOf(CellOf(color, index)), turns);
}

Image& BoardCells::Put(SceneObject& path, const std::string& name, const std::string& art,
                       std::pair<float, float> place, float size, int turns) {
  Image& image = SceneObject::Make(path, name)->Add<Image>();
  image.SetArt(art);
  image.Object().SetSize({size, size});
  image.Object().SetLocalPosition(OnScreen(place, turns));
  return image;
}

void BoardCells::Build(SceneObject& path, int theme, int turns) {
  for (auto& old : path.Children()) old->DestroyNow();
  auto put = [&](const std::string& name, const std::string& art, std::pair<float, float> place,
                 float size) -> Image& { return Put(path, name, art, place, size, turns); };
  for (EColor color : {EColor::RED, EColor::GREEN, EColor::YELLOW, EColor::BLUE})
    put("base-" + ArtNameOf(color), "board/base-" + ArtNameOf(color), MiddleOfYard(color), 6 * kCell);
  for (int cell = 0; cell < kCells; ++cell) {
    EColor owner = cell < kLap ? EColor(cell / 13) : EColor((cell - kLap) / kOwnCells);
    bool isHome = cell >= kLap && (cell - kLap) % kOwnCells == kOwnCells - 1,
         isStart = cell < kLap && cell % 13 == 0;
    // A colour's last own cell gets no picture, since the one home picture covers the middle.
    if (isHome) continue;
    // BoardTokens::PressCell() finds the cells by these names and their "-safe" suffix.
    std::string name = "cell" + std::to_string(cell);
    bool colored = cell >= kLap || isStart;
    put(name, colored ? "board/cell-" + ArtNameOf(owner) : ThemeArt("board/cell", theme),
        Track::PlaceOf(cell), kCell);
    if (cell < kLap && IsSafe(cell))
      put(name + "-safe", isStart ? "board/safe-start" : ThemeArt("board/safe", theme), Track::PlaceOf(cell),
          kCell);
  }
  put("home", "board/home", {kMiddle, kMiddle}, 3 * kCell).Object().SetRotation(float(90 * turns));
  put("home-star", "board/home-star", {kMiddle, kMiddle}, kCell);
  std::string corner = ThemeCorner(theme);
  for (int i = 0; !corner.empty() && i < kCorners; ++i) {
    Image& image = put("corner" + std::to_string(i), corner, {kMiddle, kMiddle}, kCorner);
    // Upper left, upper right, lower right, lower left for i = 0 to 3. This overwrites the
    // position from Put(), so the corners don't turn with the board.
    float aside = i % 3 ? kToCorner : -kToCorner, up = i < 2 ? kToCorner : -kToCorner;
    image.Object().SetLocalPosition({aside, up});
    image.Object().SetRotation(float(-90 * i));
  }
}
