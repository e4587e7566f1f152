/*
 * Draws the ground under a building and what stands on it, for levels 1 to 4. Draw lays a shadow
 * first, then earth, sand or a raised round; for the raised ones DrawEdge makes the front wall and
 * Pave the top. Later shapes cover earlier ones, so the order of calls matters. Dress is a call of
 * its own, as its lamps and planters belong in front of the building. Both get their width from
 * HalfWidth, which keeps them aligned.
 */
#include "tools/world/Podium.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <tuple>

#include "base/Random.h"
#include "tools/world/Pen.h"

namespace {

using std::numbers::pi;

// A pattern needs its name here and a branch in DrawEdge; "plain" has none there and leaves the
// wall bare. less<> lets a string_view be looked up without making a string.
const std::set<std::string, std::less<>> kEdges = {"plain", "stripe", "plank", "masonry", "bulbs", "drip",
                                                   "wave",  "blocks", "film",  "hoops",   "gems"};
const std::set<std::string, std::less<>> kPavings = {"plain",  "check", "rays",      "rings",   "plank",
                                                     "cobble", "lawn",  "sprinkles", "quarters"};
constexpr const char* kFour[] = {"red", "green", "yellow", "blue"};

double HalfWidth(int level, double left, double right) {
  constexpr double more[] = {7, 9, 10, 11};
  // level must be 1 to 4. From -50 to 50 at level 4 it gives 48 + 11 = 59.
  return (right - left) / 2 * .96 + more[level - 1];
}

}  // namespace

bool Podium::HasEdge(std::string_view pattern) {
  return kEdges.contains(pattern);
}
bool Podium::HasPaving(std::string_view pattern) {
  return kPavings.contains(pattern);
}

void Podium::DrawEdge(Pen& pen, double x, double y, double w, double h, double deep, bool isPlain) const {
  // t runs around the front from left to right, q from the upper rim down.
  auto at = [&](double t, double q) {
    // t .5 is the middle of the front, which lies lowest, as heights grow upwards.
    return Point{x - w * std::cos(pi * t), y - h * std::sin(pi * t) - deep * q};
  };
  auto piece = [&](double a, double b, int steps) {
    Points points;
    for (int i = 0; i <= steps; ++i) points.push_back(at(a + (b - a) * i / steps, 0));
    for (int i = 0; i <= steps; ++i) points.push_back(at(b - (b - a) * i / steps, 1));
    return points;
  };
  std::string colour = isPlain ? "stone" : edge, pattern = isPlain ? "plain" : edgePattern;
  const std::string& second = edgeSecond;
  pen.Shape(piece(0, 1, 30), colour, 4);
  // Odd, so that stripes begin and end alike: a w of 52 gives 10 | 1 = 11, with pieces 0 and 10
  // both coloured.
  int n = int(w / 5) | 1;
  for (int i = 0; i < n; ++i) {
    double a = double(i) / n, b = double(i + 1) / n, middle = (a + b) / 2;
    auto [u, v] = at(middle, .55);
    if (pattern == "stripe" && i % 2 == 0) {
      pen.Shape(piece(a, b, 6), second, 0);
    } else if (pattern == "blocks") {
      pen.Shape(piece(a, b, 6), Full(kFour[i % 4]), 0);
    } else if (pattern == "plank") {
      pen.Line({at(a, 0), at(a, 1)}, Dark(colour), 2, .7);
    } else if (pattern == "masonry") {
      pen.Line({at(a, 0), at(a, .5)}, Dark(colour), 1.8, .7);
      // Half a piece further than the upper joints, as bricks are laid; the line between the rows
      // follows after the loop.
      pen.Line({at(middle, .5), at(middle, 1)}, Dark(colour), 1.8, .7);
    } else if (pattern == "bulbs") {
      pen.Oval(u, v, 2.5, 2.8, i % 2 ? second : "lit+", 1.2);
    } else if (pattern == "gems" && i % 3 == 1) {
      pen.Shape({{u - 4, v}, {u, v + 4.5}, {u + 4, v}, {u, v - 4.5}}, second, 1.5);
    } else if (pattern == "film") {
      pen.Block(u, v - 2.2, 3.6, 4.6, 1, "white+", 0);
    } else if (pattern == "drip" && i % 2 == 0) {
      constexpr double lengths[] = {.55, 1.05, .75};
      Point p = at(a, 0), q = at(b, 0);
      // Even i take the lengths in turn: 0, 2, 4 and 6 give .55, 1.05, .75 and .55. The middle of
      // the curve hangs about 1.05 * k deep, so the longest drops pass the lower rim.
      double k = deep * lengths[i / 2 % 3];
      Path drop = Path().M(p).L(p.x, p.y - k * .6);
      drop.Q((p.x + q.x) / 2, (p.y + q.y) / 2 - k * 1.5, q.x, q.y - k * .6).L(q).Z();
      pen.Draw(drop, second, 0);
    } else if (pattern == "wave") {
      Point p = at(a, 1), q = at(b, 1);
      pen.Draw(Path().M(p).Q({(p.x + q.x) / 2, (p.y + q.y) / 2 + deep * 1.3}, q).Z(), second, 0);
    }
  }
  if (pattern == "masonry" || pattern == "hoops") {
    Points around;
    for (int i = 0; i <= 30; ++i) around.push_back(at(i / 30., .5));
    bool isHoop = pattern == "hoops";
    pen.Line(around, Dark(isHoop ? second : colour), isHoop ? 4 : 1.8, .8);
  }
  // Once more, because an ornament covers parts of the first outline.
  pen.Shape(piece(0, 1, 30), NONE, 4);
}

void Podium::Pave(Pen& pen, double x, double y, double w, double h) const {
  Random random{uint64_t(w)};
  const std::string &colour = paving, &pattern = pavingPattern, &second = pavingSecond;
  // u and v run from -1 to 1 and stay inside the round.
  auto inside = [&](double u, double v) {
    // At v .6 the rim is .8, so a u of 1 becomes .8. max guards the root when rounding takes v * v
    // above 1.
    double rim = std::sqrt(std::max(0., 1 - v * v));
    return Point{x + w * std::clamp(u, -rim, rim), y + h * v};
  };
  pen.Oval(x, y, w, h, colour, 0);
  if (pattern == "check") {
    // Five rows of 14 fields; i starts at 1 in even rows and at 0 in odd ones, which shifts the
    // pattern.
    for (int j = 0; j < 5; ++j)
      for (int i = (j + 1) % 2; i < 14; i += 2) {
        double low = -1 + .4 * j, high = -.6 + .4 * j, a = -1 + i / 7., b = -1 + (i + 1) / 7.;
        pen.Shape({inside(a, low), inside(b, low), inside(b, high), inside(a, high)}, second, 0);
      }
  } else if (pattern == "plank") {
    for (int i = 1; i < 8; ++i)
      pen.Line({inside(-1, -1 + i * .25), inside(1, -1 + i * .25)}, Dark(colour), 1.6, .6);
  } else if (pattern == "rays" || pattern == "quarters") {
    bool isFour = pattern == "quarters";
    // Of the 24 sectors the odd ones are drawn, which makes 12 rays; the quarters are drawn all
    // four.
    int n = isFour ? 4 : 24;
    for (int i = 0; i < n; ++i) {
      if (!isFour && i % 2 == 0) continue;
      Points ray = {{x, y}};
      for (int k = 0; k < 9; ++k) {
        double angle = pi * 2 * (i + k / 8.) / n;
        ray.push_back({x + w * std::cos(angle), y + h * std::sin(angle)});
      }
      pen.Shape(ray, isFour ? Light(kFour[i]) : second, 0);
    }
  } else if (pattern == "rings") {
    pen.Oval(x, y, w * .84, h * .84, second, 0);
    pen.Oval(x, y, w * .7, h * .7, colour, 0);
  } else if (pattern == "cobble" || pattern == "sprinkles") {
    constexpr const char* colours[] = {"red=", "sky=", "yellow+", "violet="};
    bool isStone = pattern == "cobble";
    for (int i = 0; i < (isStone ? 34 : 44); ++i) {
      // These angles have a negative sine, so the spots fall in the front half, and out keeps them
      // off the middle and the rim.
      double angle = random.Between(3.3, 6.1), out = random.Between(.62, .93);
      double u = x + w * out * std::cos(angle), v = y + h * out * std::sin(angle);
      if (isStone)
        pen.Oval(u, v, 4.6, 2.2, second, 0, INK, .8);
      else
        pen.Line({{u - 1.6, v - .7}, {u + 1.6, v + .7}}, colours[i % 4], 2);
    }
  } else if (pattern == "lawn") {
    for (auto [u, v] :
         {Point{0, .86}, Point{.08, .64}, Point{-.55, .6}, Point{.58, .62}, Point{-.34, .78}, Point{.34, .8}})
      pen.Oval(x + w * u, y - h * v, 5.5, 2.6, second, 0);
  }
}

void Podium::Draw(Pen& pen, int level, double left, double right) const {
  // Goes through int64_t because the sum may be negative, and turning a negative double straight
  // into an unsigned number is undefined: -50 and 50 give -100.
  Random random(uint64_t(int64_t(left * 3 + right)));
  // A w of 59 would make h 11.8, which is raised to 13; from 110 on it stays 22.
  double x = (left + right) / 2, y = 1, w = HalfWidth(level, left, right), h = std::clamp(w * .2, 13., 22.);
  pen.Oval(x + 3, y - 5, w + 7, h + 3, SHADE, 0, INK, .2);
  if (level == 1) {
    pen.Oval(x, y, w, h, "earth", 0);
    pen.Oval(x - 3, y + 2, w - 9, h - 5, "earth+", 0, INK, .5);
    for (auto [u, v] : {Point{x - w * .86, y - 4}, Point{x + w * .74, y - 7}}) {
      Path tuft;
      tuft.M(u, v).L(u - 4, v + 8).L(u + 1, v + 3).L(u + 3, v + 10).L(u + 5, v + 3).L(u + 10, v + 7);
      pen.Draw(tuft.L(u + 7, v).Z(), "leaf", 0);
    }
  } else if (level == 2) {
    pen.Oval(x, y, w, h, "sand-", 0);
    pen.Oval(x, y + 2, w - 1, h - 2, "sand", 0);
    for (int i = 0; i < 5; ++i) {
      double u = random.Between(-.8, .8), v = random.Between(.35, .7);
      pen.Oval(x + u * w, y - v * h, 4, 2.2, "sand-", 0, INK, .6);
    }
  } else if (level == 3) {
    DrawEdge(pen, x, y, w, h, 7, true);
    pen.Oval(x, y, w, h, "stone+", 2.6);
    Pave(pen, x, y + 1, w - 5, h - 4);
  } else {
    DrawEdge(pen, x, y, w, h, 13, false);
    pen.Oval(x, y, w, h, "gold", 3);
    Pave(pen, x, y + 1, w - 8, h - 5);
  }
}

void Podium::Dress(Pen& pen, int level, double left, double right) const {
  double x = (left + right) / 2, w = HalfWidth(level, left, right);
  for (int side : {-1, 1}) {
    if (level == 4) pen.Thing(lamp, x + side * (w - 7), -2, 46, 0, side > 0);
    // The lamps are drawn by now, so a narrow level 4 still has them: from -30 to 30, w is 39.8
    // and the planters are left out.
    if (level < 3 || w <= 50) continue;
    bool isLast = level == 4;
    pen.Thing(planter, x + side * (w - (isLast ? 25 : 13)), isLast ? -11 : -5, isLast ? 25 : 22, 0, side > 0);
  }
}
