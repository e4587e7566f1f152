/*
 * Draws a body such as a wall, a roof or a dome with its pattern, shade and outline. All of it
 * works in the body's own coordinates: u runs from -1 at the left edge to 1 at the right, t from 0
 * at the bottom to 1 at the top, and At turns the two into a point. The constructor takes a
 * profile by name; Slice and Row build areas and lines from At, so patterns follow the shape
 * without knowing it. Draw looks up the pattern, gives it a Wall made for that one call, and lays
 * shade and outline over the result.
 */
#include "tools/world/Body.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <numbers>

#include "base/Random.h"

namespace {

using std::numbers::pi;

struct Profile {
  // Gives the share of half the width at height t, so 1 is the full width.
  double (*halfWidth)(double t);
  // Set when the edge is one straight line, so that Heights can do with two points.
  bool isStraight = false;
};

double Onion(double t) {
  constexpr double kWidest = 1.16, kNeck = .62;
  // Widest at t = 0.2 / 0.7, about 0.29, where the sine is 1. Above the neck min holds this value
  // still, and the power below takes it from there to 0, so there is no jump.
  double bulb = std::pow(std::sin(pi * (.30 + .70 * std::min(t, kNeck))), .8) * kWidest;
  return t < kNeck ? bulb : bulb * std::pow((1 - t) / (1 - kNeck), 1.5);
}

const std::map<std::string, Profile, std::less<>> kProfiles = {
    {"wall", {[](double t) { return 1 - .035 * t; }, true}},
    {"tower", {[](double t) { return 1 - .12 * t; }, true}},
    {"flare", {[](double t) { return .9 + .1 * t * t; }}},
    {"hip", {[](double t) { return 1 - .36 * t; }, true}},
    {"steep", {[](double t) { return 1 - .62 * t; }, true}},
    {"cone", {[](double t) { return 1 - t; }}},
    {"hat", {[](double t) { return std::pow(1 - t, 1.45); }}},
    {"swoop", {[](double t) { return .42 + .58 * std::pow(1 - t, 2.2); }}},
    {"dome", {[](double t) { return std::sqrt(std::max(0., 1 - t * t)); }}},
    {"kettle", {[](double t) { return std::sqrt(1 - t) * (.72 + .28 * std::pow(1 - t, 5)); }}},
    {"onion", {Onion}},
    {"cup", {[](double t) { return .76 + .24 * t; }, true}},
    {"waist", {[](double t) { return 1 - .5 * std::sin(pi * std::min(1., t * .8)); }}},
};

int Odd(double number) {
  return int(number) | 1;
}
int Rounded(double number) {
  return int(std::lrint(number));
}

// A painted body, ready for its pattern.
struct Wall {
  Pen& pen;
  const Body& body;
  std::string dark, second;
  // Patterns get a const Wall but still draw numbers from it.
  mutable Random random;

  double Share(int i, int n) const { return -1 + 2. * i / n; }
  void Upright(double u, const std::string& colour, double width, double opacity) const {
    Points points;
    for (double t : body.Heights(0, 1)) points.push_back(body.At(u, t));
    pen.Line(points, colour, width, opacity);
  }
};

void Stripes(const Wall& w) {
  // With n odd and i even, both outer stripes take the second colour: a width of 100 gives 7
  // stripes, 4 of them painted.
  int n = std::max(5, Odd(w.body.width / 13));
  for (int i = 0; i < n; i += 2) w.pen.Shape(w.body.Slice(w.Share(i, n), w.Share(i + 1, n)), w.second, 0);
}

void Bands(const Wall& w) {
  int n = std::max(3, Odd(w.body.height / 16));
  for (int i = 1; i < n; i += 2)
    w.pen.Shape(w.body.Slice(-1, 1, double(i) / n, double(i + 1) / n), w.second, 0);
}

void Tiles(const Wall& w) {
  int n = std::max(2, Rounded(w.body.height / 11));
  for (int i = 1; i < n; ++i) {
    double t = double(i) / n;
    // Counted anew for each row, so that tiles stay about 12 wide where the body narrows.
    int m = std::max(2, Rounded(w.body.HalfWidth(t) * 2 / 12));
    Path path;
    path.M(w.body.At(-1, t));
    for (int j = 0; j < m; ++j) {
      Point a = w.body.At(w.Share(j, m), t), b = w.body.At(w.Share(j + 1, m), t);
      path.Q({(a.x + b.x) / 2, (a.y + b.y) / 2 - 5}, b);
    }
    w.pen.Draw(path, NONE, 2, w.dark, .5);
  }
}

void Thatch(const Wall& w) {
  for (int i = 0; i < int(w.body.width * w.body.height / 130); ++i) {
    double u = w.random.Between(-.95, .95), t = w.random.Between(.12, .86);
    w.pen.Line({w.body.At(u, t), w.body.At(u * 1.01, t - 6 / w.body.height)}, w.dark, 2, .45);
  }
}

void Planks(const Wall& w) {
  int n = std::max(3, Rounded(w.body.width / 13));
  for (int i = 1; i < n; ++i) w.Upright(w.Share(i, n), w.dark, 1.6, .5);
}

void Logs(const Wall& w) {
  int n = std::max(3, Rounded(w.body.height / 10));
  for (int i = 1; i < n; ++i) w.pen.Line(w.body.Row(double(i) / n), w.dark, 2, .55);
}

void Ribs(const Wall& w) {
  for (int i = 1; i < 6; ++i) w.Upright(w.Share(i, 6), w.dark, 2, .4);
}

void Panes(const Wall& w) {
  int n = std::max(3, Rounded(w.body.width / 18)), m = std::max(2, Rounded(w.body.height / 18));
  for (int i = 1; i < n; ++i) w.Upright(w.Share(i, n), WHITE, 2.4, .8);
  for (int i = 1; i < m; ++i) w.pen.Line(w.body.Row(double(i) / m), WHITE, 2.4, .8);
}

void Checks(const Wall& w) {
  int n = std::max(4, Rounded(w.body.width / 14)), m = std::max(2, Rounded(w.body.height / 14));
  for (int i = 0; i < n; ++i)
    for (int j = (i + 1) % 2; j < m; j += 2)
      w.pen.Shape(w.body.Slice(w.Share(i, n), w.Share(i + 1, n), double(j) / m, double(j + 1) / m), w.second,
                  0);
}

void Masonry(const Wall& w) {
  for (int i = 0; i < std::max(3, int(w.body.width * w.body.height / 520)); ++i) {
    double u = w.random.Between(-.86, .7), t = w.random.Between(.12, .84);
    w.pen.Shape(w.body.Slice(u, u + 14 / w.body.width, t, t + 5 / w.body.height), w.dark, 0, INK, .38);
  }
}

void Icing(const Wall& w) {
  int n = std::max(4, Rounded(w.body.width / 11));
  std::vector<double> drips;
  // These are control points, and a curve goes only halfway to them: 0.17 brings a drip from 0.7
  // down to 0.435.
  for (int i = 0; i < n; ++i) drips.push_back(.17 + .3 * w.random.Between(0, 1));
  Path path;
  path.M(w.body.At(-1, 1)).L(w.body.At(-1, .7));
  for (int i = 0; i < n; ++i)
    path.Q(w.body.At(w.Share(2 * i + 1, 2 * n), drips[size_t(i)]), w.body.At(w.Share(i + 1, n), .7));
  w.pen.Draw(path.L(w.body.At(1, 1)).Z(), w.second, 2.4);
}

void Timber(const Wall& w) {
  // Keeps the outer posts a little inside the outline.
  constexpr double kEdge = .96;
  int n = std::max(2, Rounded(w.body.width / 30));
  auto beam = [&](const Points& points) { w.pen.Line(points, "choco=", 3.6); };
  auto at = [&](double i) { return -kEdge + 2 * kEdge * i / n; };
  for (int i = 0; i <= n; ++i) beam({w.body.At(at(i), 0), w.body.At(at(i), 1)});
  beam(w.body.Row(.5));
  beam(w.body.Row(.97));
  beam({w.body.At(-kEdge, .5), w.body.At(at(1), 1)});
  beam({w.body.At(kEdge, .5), w.body.At(at(n - 1), 1)});
}

const std::map<std::string, std::function<void(const Wall&)>, std::less<>> kPatterns = {
    {"plain", [](const Wall&) {}},
    {"stripe", Stripes},
    {"band", Bands},
    {"tile", Tiles},
    {"thatch", Thatch},
    {"plank", Planks},
    {"log", Logs},
    {"rib", Ribs},
    {"panes", Panes},
    {"check", Checks},
    {"icing", Icing},
    {"masonry", Masonry},
    {"timber", Timber},
};

}  // namespace

// Names are best tested before use: the constructor and Draw look them up with at(), which throws
// for an unknown one.
bool Body::HasShape(std::string_view name) {
  return kProfiles.contains(name);
}
bool Body::HasPattern(std::string_view name) {
  return kPatterns.contains(name);
}

// A negative sag asks for the usual one: 5.5 for a round body 100 wide, 0 for a flat one.
Body::Body(double x, double y, double width, double height, const std::string& shape, bool round, double sag)
    : x(x),
      y(y),
      width(width),
      height(height),
      top(y + height),
      round(round),
      sag(sag >= 0 ? sag
          : round  ? width * .055
                   : 0) {
  auto& profile = kProfiles.at(shape);
  this->profile = profile.halfWidth;
  isStraight = profile.isStraight;
}

double Body::HalfWidth(double t) const {
  return width / 2 * profile(t);
}

Point Body::At(double u, double t) const {
  // On a round body u is an angle, so equal steps crowd towards the edges: 0.5 lies at 0.71. The
  // sag shrinks along with the width, so a pointed tip doesn't hang; max keeps the division from
  // 0.
  double side = round ? std::sin(u * pi / 2) : u, part = profile(t) / std::max(.01, profile(0));
  return {x + HalfWidth(t) * side, y + height * t - sag * part * (1 - side * side)};
}

std::vector<double> Body::Heights(double from, double to) const {
  int n = isStraight ? 2 : 14;
  std::vector<double> heights;
  for (int i = 0; i < n; ++i) heights.push_back(from + (to - from) * i / (n - 1));
  return heights;
}

Points Body::Slice(double u, double v, double from, double to) const {
  int m = sag > 0 ? std::max(2, int(std::abs(v - u) * 7)) : 2;
  auto side = [&](int i) { return u + (v - u) * i / (m - 1); };
  auto heights = Heights(from, to);
  // Goes round once: up at u, along the top, down at v and back along the bottom.
  Points points;
  for (double t : heights) points.push_back(At(u, t));
  for (int i = 1; i < m; ++i) points.push_back(At(side(i), to));
  // Begins below the top, as the loop before has set that corner. The next loop leaves out both
  // bottom corners, so no corner is added twice.
  for (size_t i = heights.size() - 1; i-- > 0;) points.push_back(At(v, heights[i]));
  for (int i = m - 2; i > 0; --i) points.push_back(At(side(i), from));
  return points;
}

Points Body::Row(double t, double u, double v) const {
  int n = sag > 0 ? 9 : 2;
  Points points;
  for (int i = 0; i < n; ++i) points.push_back(At(u + (v - u) * i / (n - 1), t));
  return points;
}

Body& Body::Draw(Pen& pen, const Paint& paint) {
  constexpr double kOutline = 4;
  pen.Shape(Slice(-1, 1), paint.colour, 0);
  // The seed depends on size and x alone, so a body in its place gets the same one at each
  // drawing. A negative double has no defined cast to unsigned, hence int64_t first.
  kPatterns.at(paint.pattern)(
      {pen, *this, Dark(paint.colour), paint.second, Random(uint64_t(int64_t(width * 7 + height * 3 + x)))});
  if (round) {
    pen.Shape(Slice(.5, 1), SHADE, 0, INK, .13);
    pen.Shape(Slice(-.72, -.45, .06, .94), WHITE, 0, INK, .3);
  } else if (width > 16) {
    // The width spans 2 in u, so 16 / width is a strip 8 wide; below a width of about 53 the cap
    // of 0.3 takes over.
    pen.Shape(Slice(1 - std::min(.3, 16 / width), 1), SHADE, 0, INK, .1);
    pen.Shape(Slice(-1, -1 + std::min(.16, 9 / width)), WHITE, 0, INK, .28);
  }
  if (paint.isLipped) pen.Shape(Slice(-1, 1, 0, std::min(.3, 5 / height)), Dark(paint.colour), 0, INK, .75);
  // Comes last to cover the edges of pattern and shade.
  pen.Shape(Slice(-1, 1), NONE, kOutline);
  return *this;
}
