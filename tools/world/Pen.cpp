/*
 * Turns paths in local units into the text of an SVG drawing. Draw carries points through the
 * matrix in now, Written turns their heights over and widens reach, and Add appends the element to
 * drawn; once an edge is set, DrawPart does this with the outline cut into short lines. A Place
 * changes now as long as it stands, and Thing opens one around a drawing fetched by name. Svg
 * comes last, since it gathers the gradients that the drawn text mentions.
 */
#include "tools/world/Pen.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

#include "tools/world/Things.h"

Place::Place(Pen& pen, double x, double y, double size, double turn, bool flip) : pen(pen), before(pen.now) {
  const Pen::State& was = before;
  Pen::State& now = pen.now;
  double radians = turn * std::numbers::pi / 180, p = size * std::cos(radians), q = size * std::sin(radians);
  // The mirror flips x before the turn. With size 2 and turn 90, p is 0 and q is 2, so the point
  // (1, 0) lands at (0, 2): turns run against the clock.
  double side = flip ? -1 : 1;
  now.a = side * (was.a * p + was.c * q);
  now.b = side * (was.b * p + was.d * q);
  now.c = -was.a * q + was.c * p;
  now.d = -was.b * q + was.d * p;
  now.e = was.a * x + was.c * y + was.e;
  now.f = was.b * x + was.d * y + was.f;
  now.size *= size;
}

Pen::Edge Pen::OnSheet(const Edge& edge) const {
  // Copies the numbers, so the edge stays put on the sheet when now changes later. With k .5 and f
  // 20, a level of 30 becomes 30 * .5 + 20 = 35.
  double k = std::hypot(now.a, now.b), e = now.e, f = now.f;
  return [=](double x) { return edge((x - e) / k) * k + f; };
}

std::string Pen::Paint(const std::string& colour) const {
  if (colour[0] == '#' || colour == NONE) return colour;
  if (colour == INK) return colours->Ink(now.look);
  std::string name(WithoutTone(colour));
  char tone = name.size() < colour.size() ? colour.back() : 0;
  // Looked up without its tone, so "own+" finds "own" and keeps the plus for the colour put in its
  // place.
  if (auto other = now.palette.find(name); other != now.palette.end()) name = other->second;
  return colours->Paint(name, tone, now.look);
}

std::string Pen::Written(Point p) {
  reach = {std::min(reach.left, p.x), std::min(reach.low, p.y), std::max(reach.right, p.x),
           std::max(reach.high, p.y)};
  return fmt::format("{:.1f} {:.1f}", p.x, -p.y);
}

void Pen::Add(const std::string& path, const std::string& fill, const std::string& style) {
  last = drawn.size();
  drawn += fmt::format(R"(<path d="{}" fill="{}"{}/>)", path, fill, style);
}

void Pen::AddToLast(const std::string& attribute) {
  // 5 is the length of "<path". A shape must have been added before, or the position lies behind
  // the end and insert throws.
  drawn.insert(last + 5, " " + attribute);
}

void Pen::Draw(const Path& path, const std::string& fill, double outline, const std::string& line,
               double opacity) {
  // Follows the root of the size within limits: an outline of 3 is 1.5 wide at size .25 and below,
  // and 3.75 from about 1.56 up.
  double width = outline * std::clamp(std::sqrt(now.size), .5, 1.25);
  std::string stroke =
      outline > 0 ? fmt::format(R"( stroke="{}" stroke-width="{:.1f}")", Paint(line), width) : "";
  std::string style = opacity < 1 ? fmt::format(R"( opacity="{}")", opacity) : "";
  if (now.low || now.high) return DrawPart(path, fill, stroke, style);
  std::string written;
  for (auto& [kind, points] : path.Strokes()) {
    written += kind;
    for (size_t i = 0; i < points.size(); ++i) written += (i > 0 ? " " : "") + Written(At(points[i]));
  }
  Add(written, Paint(fill), stroke + style);
}

// The outline as a chain of short lines, so that it can be followed along the cut.
void Pen::DrawPart(const Path& path, const std::string& fill, const std::string& stroke,
                   const std::string& style) {
  constexpr double kStep = 2.5, kSlack = .1;
  constexpr int kStepsOfCurve = 12;
  std::vector<Points> chains;
  for (auto& [kind, points] : path.Strokes()) {
    if (kind == 'M') {
      chains.push_back({At(points[0])});
      continue;
    }
    // A path has to begin with M, which opens the first chain.
    Points& chain = chains.back();
    Points corners = {chain.back()};
    for (auto& point : points) corners.push_back(At(point));
    if (kind == 'Z') corners.push_back(chain.front());
    double length = std::hypot(corners.back().x - corners[0].x, corners.back().y - corners[0].y);
    // Curves get 12 steps whatever their length; a line of 10 gets 4, and one shorter than 2.5
    // still gets 1.
    int steps = corners.size() > 2 ? kStepsOfCurve : std::max(1, int(length / kStep));
    for (int i = 1; i <= steps; ++i) {
      double t = double(i) / steps;
      // Moves neighbours towards each other by t until one point is left (de Casteljau), which
      // serves lines and both kinds of curves alike.
      Points between = corners;
      for (size_t n = between.size() - 1; n > 0; --n)
        for (size_t j = 0; j < n; ++j)
          between[j] = {between[j].x + (between[j + 1].x - between[j].x) * t,
                        between[j].y + (between[j + 1].y - between[j].y) * t};
      chain.push_back(between[0]);
    }
  }
  auto kept = [&](Point p) {
    if (now.high) p.y = std::min(p.y, now.high(p.x));
    if (now.low) p.y = std::max(p.y, now.low(p.x));
    return p;
  };
  auto isInside = [&](Point p) { return std::abs(kept(p).y - p.y) <= kSlack; };
  // Without this, a shape wholly beyond an edge would be squashed into a flat strip along it and
  // widen reach.
  if (std::ranges::none_of(chains, [&](auto& chain) { return std::ranges::any_of(chain, isInside); })) return;
  if (fill != NONE) {
    std::string written;
    for (auto& chain : chains) {
      for (size_t i = 0; i < chain.size(); ++i) written += (i == 0 ? "M" : "L") + Written(kept(chain[i]));
      written += "Z";
    }
    // Goes without the stroke, because the fill also runs along the cut, where no outline belongs.
    Add(written, Paint(fill), style);
  }
  if (stroke.empty()) return;
  std::string written;
  for (auto& chain : chains) {
    bool isOn = false;
    for (auto& point : chain) {
      bool stays = isInside(point);
      // A point after a gap starts anew with M: in, in, out, in gives M L M.
      if (stays) written += (isOn ? "L" : "M") + Written(point);
      isOn = stays;
    }
  }
  Add(written, NONE, stroke + style);
}

void Pen::Oval(double x, double y, double a, double b, const std::string& fill, double outline,
               const std::string& line, double opacity) {
  constexpr double k = .5523;  // makes a quarter of a circle from a curve
  Path path;
  path.M(x - a, y)
      .C(x - a, y + b * k, x - a * k, y + b, x, y + b)
      .C(x + a * k, y + b, x + a, y + b * k, x + a, y)
      .C(x + a, y - b * k, x + a * k, y - b, x, y - b)
      .C(x - a * k, y - b, x - a, y - b * k, x - a, y)
      .Z();
  Draw(path, fill, outline, line, opacity);
}

void Pen::Block(double x, double y, double width, double height, double round, const std::string& fill,
                double outline, const std::string& line, double opacity) {
  double a = x - width / 2, b = x + width / 2, t = y + height, r = std::min({round, width / 2, height / 2});
  Path path;
  path.M(a + r, y).Q(a, y, a, y + r).L(a, t - r).Q(a, t, a + r, t).L(b - r, t).Q(b, t, b, t - r);
  Draw(path.L(b, y + r).Q(b, y, b - r, y).Z(), fill, outline, line, opacity);
}

void Pen::Thing(const std::string& name, double x, double y, double size, double turn, bool flip,
                const std::string& own) {
  constexpr double kField = 100;  // units of a thing's own drawing
  // Stands before the palette is touched, so its end takes these colours back too.
  Place place(*this, x, y, size / kField, turn, flip);
  // insert leaves existing entries alone, so a thing within a thing inherits its colours unless
  // own says otherwise.
  now.palette.insert({{"own", "red"}, {"skin", "peach"}, {"hair", "choco"}});
  if (auto other = now.palette.find(own); other != now.palette.end())
    now.palette["own"] = other->second;
  else if (!own.empty())
    now.palette["own"] = own;
  things->Draw(*this, name);
}

std::string Pen::Svg(const Box& seen, double scale) const {
  std::set<std::string> gradients;
  constexpr std::string_view kUse = "url(#";
  for (size_t at = drawn.find(kUse); at != drawn.npos; at = drawn.find(kUse, at + 1))
    gradients.insert(drawn.substr(at + kUse.size(), drawn.find(')', at) - at - kUse.size()));
  std::string defined;
  for (auto& id : gradients) defined += colours->Gradient(id);
  double width = seen.right - seen.left, height = seen.high - seen.low;
  // The top of the view is -seen.high because Written turned the heights over; scale changes the
  // outer size, not the units inside.
  return fmt::format(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="{}" height="{}" viewBox="{:.1f} {:.1f} {:.1f} {:.1f}">)"
      R"(<defs>{}</defs><g stroke-linejoin="round" stroke-linecap="round">{}</g></svg>)",
      std::lrint(width * scale), std::lrint(height * scale), seen.left, -seen.high, width, height, defined,
      drawn);
}
