/*
 * Draws a turning cube out of flat pictures. SetValue picks six faces in the order of kSides, Turn
 * says how far the throw has come, and Draw rotates each side by what is left of it, drops those
 * that look away and lays the rest on the canvas. The angle ends at 0, where the first side, and
 * with it the value, faces the player. SetDiceImages has to come before SetValue, which reads the
 * kind of dice when it looks up the pictures.
 */
#include "match/board/TumblingDie.h"

#include <array>
#include <cmath>

#include "app/ItemArt.h"
#include "engine/draw/Canvas.h"
#include "engine/template/Templates.h"

COMPONENT(TumblingDie);

namespace {

struct Vec3 {
  float x = 0, y = 0, z = 0;  // z comes towards the player
};

// Round a slanted axis, so that each side comes to sight.
Vec3 Turned(Vec3 v, float angle) {
  // The rotation needs an axis of length 1, or the cube is distorted. The squares of this one add
  // up to about 1.001.
  constexpr Vec3 axis{0.79f, -0.53f, 0.31f};
  float s = std::sin(angle), c = std::cos(angle);
  float along = (v.x * axis.x + v.y * axis.y + v.z * axis.z) * (1 - c);
  return {v.x * c + (axis.y * v.z - axis.z * v.y) * s + axis.x * along,
          v.y * c + (axis.z * v.x - axis.x * v.z) * s + axis.y * along,
          v.z * c + (axis.x * v.y - axis.y * v.x) * s + axis.z * along};
}

// A side's own right and up, and where it looks.
struct Side {
  Vec3 right, up, out;
};
// Opposite sides stand in pairs, which SetValue relies on. In each row right cross up gives out; a
// row that breaks this would show its picture mirrored.
constexpr Side kSides[6] = {
    {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}},  {{-1, 0, 0}, {0, 1, 0}, {0, 0, -1}},
    {{0, 0, -1}, {0, 1, 0}, {1, 0, 0}}, {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}},
    {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}},
};

constexpr float kTurns = 1.2f;
constexpr float kEdge = 0.9f;  // the face's part of its picture
constexpr float kRound = 0.2f;

}  // namespace

void TumblingDie::SetValue(int value) {
  // Finds two values that are neither the front nor its opposite: 1 gives 1, 6, 2, 5, 3, 4, and 3
  // gives 3, 4, 1, 6, 2, 5.
  int aside = value == 1 || value == 6 ? 2 : 1, above = value == 3 || value == 4 ? 2 : 3;
  const int values[] = {value, 7 - value, aside, 7 - aside, above, 7 - above};
  for (size_t i = 0; i < std::size(faces); ++i) faces[i] = ArtStore::Find(DiceArt(dice, values[i]));
}

void TumblingDie::Turn(float part) {
  over = part;
  Changed();
}

void TumblingDie::Draw(Canvas& canvas, const DrawPlace& view) const {
  constexpr Color kInk = Color::Hex(0x2A1A57);
  struct Seen {
    size_t side;
    Affine place;
    float light;
  };
  std::vector<Seen> seen;
  Rect bounds = Object().Bounds();
  // At the start 1.2 turns are left, which is 432 degrees; halfway it is 216.
  float edge = bounds.w * kEdge, angle = (1 - over) * kTurns * 2 * 3.14159265f;
  for (size_t i = 0; i < std::size(kSides); ++i) {
    Vec3 out = Turned(kSides[i].out, angle);
    // Leaves out sides that look away or are seen edge-on. At most three remain, and without
    // perspective they don't overlap, so they need no sorting by depth.
    if (out.z < 0.02f) continue;
    Vec3 right = Turned(kSides[i].right, angle), up = Turned(kSides[i].up, angle);
    Vec2 middle = bounds.Center() + Vec2{out.x, out.y} * (edge / 2);
    seen.push_back({i, view.toScreen * Affine{right.x, right.y, up.x, up.y, middle.x, middle.y},
                    0.72f + 0.28f * std::max(out.z, out.y)});
  }
  auto square = [](float size) { return Rect{-size / 2, -size / 2, size, size}; };
  // What the round corners leave open.
  for (auto& side : seen)
    canvas.Rectangle(side.place, square(edge * 1.06f), kInk.Faded(view.opacity), edge * 0.12f);
  for (auto& side : seen) {
    // The pictures wait until all ink is laid, since the ink of one side reaches over its
    // neighbour. They are drawn at the full width, because the face fills only 0.9 of its picture
    // and so comes out as wide as edge.
    if (!faces[side.side]) continue;
    PictureLook look{Color{side.light, side.light, side.light, view.opacity}};
    look.corner = edge * kRound;
    canvas.Picture(*faces[side.side], side.place, square(bounds.w), look);
  }
}
