/*
 * Paints an island from the sea up: foam, cliff, land, marks, rivers, roads and lakes. DrawSoil
 * sets the order, and it matters because each layer covers the ones before it: roads cross rivers,
 * and lakes lie over roads. The city gives colours and the kind of edge and marks, the island
 * gives the outline, and the items give the paths and places. One random sequence runs through the
 * sea and the marks, so the same input gives the same picture.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/Random.h"
#include "tools/world/City.h"

void DrawSea(Pen& pen, const City& city) {
  pen.Shape({{0, 0}, {kPageWidth, 0}, {kPageWidth, -kPageHeight}, {0, -kPageHeight}}, city.sea, 0);
}

namespace {

using std::numbers::pi;

class Soil {
 public:
  Soil(Pen& pen, const City& city, const Island& island) : pen(pen), city(city), island(island) {}

  // The waves take 80 numbers from the shared sequence. Leaving the sea out, or changing the count
  // of waves, therefore moves all the marks that come later.
  void Sea() {
    DrawSea(pen, city);
    for (int i = 0; i < 40; ++i) {
      double x = random.Between(0, kPageWidth), y = -random.Between(0, kPageHeight);
      Path wave = Path().M(x, y).Q(x + 14, y + 12, x + 28, y).Q(x + 42, y - 10, x + 56, y);
      pen.Draw(wave, NONE, 6, WHITE, .22);
    }
  }

  // Goes from the widest shape to the narrowest, so that a rim of each stays visible. The cliff
  // comes before its front lines, and the upper face then covers what reaches over its edge.
  // Icicles and icing come last because they hang down over that edge.
  void Shore() {
    double deep = island.deep;
    pen.Shape(island.Rim(46, deep), WHITE, 0, INK, .16);
    pen.Shape(island.Rim(22, deep), WHITE, 0, INK, .28);
    pen.Shape(island.Rim(0, deep), Dark(city.rim), 9);
    if (city.edge == "strata" || city.edge == "earth")
      for (double part : {.42, .74})
        pen.Line(Front(deep * part), city.edge == "strata" ? Light(city.rim) : Full(city.rim), 7, .7);
    if (city.edge == "quay") Quay();
    pen.Shape(island.Rim(), city.rim, 9);
    pen.Shape(island.Rim(-34, 3), Dark(city.rim), 0, INK, .45);
    pen.Shape(island.Rim(-40), city.land, 0);
    if (city.edge == "ice") Icicles();
    if (city.edge == "icing") Icing();
  }

  void Marks() {
    if (city.marks == "slab") return Slabs();
    auto [x, y] = island.middle;
    auto [rx, ry] = island.reach;
    for (int j = 0; j <= int(ry / 45); ++j)
      for (int i = 0; i <= int(rx / 50); ++i) {
        // Columns are 100 apart and rows 90, with odd rows shifted by 50. For a reach of 492 by
        // 636 this makes 10 columns and 15 rows. Both shifts are drawn before the test, so a place
        // outside the island uses up its numbers too.
        Point at{x - rx + i * 100 + j % 2 * 50, y + ry - j * 90};
        at.x += random.Between(-26, 26);
        at.y -= random.Between(-24, 24);
        if (island.Has(at, -74)) Mark(at, i + j);
      }
  }

  void Water(const Items& items) {
    std::string wet = city.sea == "pink" || city.sea == "navy" ? "water" : city.sea;
    for (auto& item : items)
      if (item.word == "river") {
        std::string colour = item.colour.empty() ? wet : item.colour;
        // A river is three strokes on one path: width 60 gives a bank of 82, water of 60 and a
        // bright middle of 18. AddToLast changes the stroke drawn just before it, so nothing may
        // come between the two.
        auto stream = [&](double width, const std::string& of, double opacity) {
          pen.Draw(item.path, NONE, width, of, opacity);
          pen.AddToLast(R"(stroke-linecap="butt")");
        };
        stream(item.width + 22, Dark(city.rim), .8);
        stream(item.width, Full(colour), 1);
        stream(item.width * .3, Light(colour), .6);
      }
  }

  void Lakes(const Items& items) {
    std::string wet = city.edge == "ice"                         ? "ice"
                      : city.sea == "pink" || city.sea == "navy" ? "water"
                                                                 : city.sea;
    for (auto& item : items) {
      if (item.word != "lake") continue;
      // A lake's first place is its middle and the second holds its half width and half height;
      // both must be there.
      auto [x, y] = item.places[0];
      auto [a, b] = item.places[1];
      pen.Oval(x, y, a + 13, b + 11, Dark(city.rim), 0, INK, .8);
      pen.Oval(x, y + 3, a + 9, b + 7, Light(city.rim), 0);
      pen.Oval(x, y, a, b, item.colour.empty() ? wet : item.colour, 5, Dark(city.rim));
      for (auto [u, v] : {Point{-.6, .2}, Point{.1, -.3}, Point{.2, .45}})
        pen.Line({{x + u * a, y + v * b}, {x + u * a + a * .3, y + v * b}}, WHITE, 5, .7);
    }
  }

  // One path for all roads, so that crossings stay clean.
  void Roads(const Items& items) {
    Path roads;
    for (auto& item : items)
      if (item.word == "road") roads.Append(item.path);
    struct Layer {
      std::string colour;
      double width, opacity;
    };
    constexpr double kRoad = 66;
    for (auto& [colour, width, opacity] : {Layer{Dark(city.road), 80, .55}, Layer{Full(city.road), kRoad, 1},
                                           Layer{Light(city.road), 50, .7}}) {
      if (!roads.Strokes().empty()) pen.Draw(roads, NONE, width, colour, opacity);
      // Squares grow or shrink with the road's layer, by 7, 0 and -8 on each side. Roads and
      // squares share each layer before the next one starts, so no edge shows where they meet.
      double more = (width - kRoad) / 2;
      for (auto& [at, reach] : Squares(items))
        pen.Oval(at.x, at.y, reach.x + more, reach.y + more, colour, 0, INK, opacity);
    }
    if (city.edge == "quay") {
      pen.Draw(roads, NONE, 5, "white", .8);
      pen.AddToLast(R"(stroke-dasharray="24 22")");
    }
    for (auto& [at, reach] : Squares(items))
      pen.Oval(at.x, at.y, reach.x * .72, reach.y * .72, NONE, 5, Dark(city.road), .5);
  }

 private:
  static constexpr int kSteps = 60;  // along the front, from left to right

  static std::vector<std::pair<Point, Point>> Squares(const Items& items) {
    std::vector<std::pair<Point, Point>> squares;
    for (auto& item : items)
      if (item.word == "square") squares.emplace_back(item.places[0], item.places[1]);
    return squares;
  }

  Point FrontAt(int step, double below = 0) const {
    // Runs from .97 pi at step 0 over half of pi at step 30 to .03 pi at step 60, leaving out the
    // outermost ends. The product with .94 comes first, which keeps the division from being one of
    // whole numbers.
    return island.At(pi * (1 - (.03 + .94 * step / kSteps)), 0, below);
  }
  Points Front(double below) const {
    Points points;
    for (int i = 0; i <= kSteps; ++i) points.push_back(FrontAt(i, below));
    return points;
  }

  // Blocks of stone, with tyres for the boats.
  void Quay() {
    double deep = island.deep;
    pen.Line(Front(deep * .55), Full(city.rim), 5, .5);
    // Odd steps have their joint in the upper course and even ones in the lower, so the stones
    // overlap like bricks.
    for (int i = 0; i <= kSteps; ++i)
      pen.Line({FrontAt(i, i % 2 ? 0 : deep * .55), FrontAt(i, i % 2 ? deep * .55 : deep)}, Full(city.rim), 5,
               .5);
    for (int i = 4; i <= kSteps; i += 7) {
      auto [x, y] = FrontAt(i, deep * .5);
      pen.Oval(x, y, 19, 21, "ink", 5);
      pen.Oval(x, y, 8, 9, Dark(city.rim), 3);
    }
  }

  void Icicles() {
    constexpr double lengths[] = {26, 44, 18, 36};
    for (int i = 1; i < kSteps; ++i) {
      auto [x, y] = FrontAt(i);
      pen.Shape({{x - 11, y + 3}, {x + 11, y + 3}, {x, y - lengths[(i - 1) % 4]}}, "snow+", 0);
    }
  }

  void Icing() {
    constexpr double lengths[] = {34, 62, 24, 50};
    // Each drop spans two steps and begins where the last one ended, so i + 2 goes no further than
    // kSteps.
    for (int i = 0; i < kSteps; i += 2) {
      Point p = FrontAt(i), q = FrontAt(i + 2);
      // The control point lies 1.5 lengths down, as the curve only goes halfway to it: a length of
      // 34 on a level edge ends 29.5 below.
      double low = (p.y + q.y) / 2 - lengths[i / 2 % 4] * 1.5;
      Path drop = Path().M(p.x, p.y + 10).L(p.x, p.y - 8).Q((p.x + q.x) / 2, low, q.x, q.y - 8);
      pen.Draw(drop.L(q.x, q.y + 10).Z(), "cream+", 0);
    }
  }

  void Slabs() {
    constexpr double kHigh = 54, kWide = 120;
    auto [x, y] = island.middle;
    double ry = island.reach.y;
    int row = 0;
    // The row number advances even when a line has no point on the island, so the shift by half a
    // slab keeps alternating.
    for (double top = y + ry; top > y - ry; top -= kHigh, ++row) {
      Points joint;
      // The outline is probed every 6 units, and the first and last hits become the ends of the
      // line.
      for (double u = 0; u < kPageWidth; u += 6)
        if (island.Has({u, top}, -44)) joint.push_back({u, top});
      if (joint.empty()) continue;
      pen.Line({joint.front(), joint.back()}, Dark(city.land), 3, .35);
      for (double u = row % 2 * kWide / 2; u < kPageWidth; u += kWide)
        if (island.Has({u, top}, -48) && island.Has({u, top - kHigh}, -48))
          pen.Line({{u, top}, {u, top - kHigh}}, Dark(city.land), 3, .35);
    }
  }

  void Mark(Point at, int n) {
    auto [x, y] = at;
    // A third of the numbers give a soft patch whatever the city's marks are; the others follow
    // the city, with coloured strips for an unlisted kind.
    if (n % 3 == 0) {
      double a = random.Between(46, 90), b = random.Between(14, 24);
      pen.Oval(x, y, a, b, Light(city.land), 0, INK, .28);
    } else if (city.marks == "tuft") {
      pen.Line({{x - 9, y + 9}, {x - 3, y}, {x, y + 13}, {x + 4, y}, {x + 10, y + 8}}, Dark(city.land), 4,
               .4);
    } else if (city.marks == "ripple") {
      Path ripple = Path().M(x - 40, y).Q(x - 12, y + 16, x + 8, y + 2).Q(x + 26, y + 12, x + 44, y);
      pen.Draw(ripple, NONE, 5, Dark(city.land), .35);
    } else if (city.marks == "spark") {
      pen.Line({{x - 9, y}, {x + 9, y}}, "ice=", 4, .8);
      pen.Line({{x, y - 9}, {x, y + 9}}, "ice=", 4, .8);
    } else {
      constexpr const char* colours[] = {"red=", "sky=", "yellow=", "violet=", "lime="};
      Place place(pen, x, y, 1, random.Between(0, 180));
      pen.Block(0, 0, 6, 22, 3, colours[n % 5], 0);
    }
  }

  Pen& pen;
  const City& city;
  const Island& island;
  // The fixed seed makes each run draw the same waves and marks.
  Random random{7};
};

}  // namespace

void DrawSoil(Pen& pen, const City& city, const Items& items, const Island& island, bool hasSea) {
  Soil soil(pen, city, island);
  if (hasSea) soil.Sea();
  soil.Shore();
  soil.Marks();
  soil.Water(items);
  soil.Roads(items);
  soil.Lakes(items);
}
