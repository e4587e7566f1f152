/*
 * Draws roofs, battlements and small additions onto a body, then in most cases moves body.top up
 * to where the next thing may stand. Flag and Chimney leave body.top alone, so what follows them
 * starts from the same height. y grows upwards, and later strokes cover earlier ones, so shadows
 * come before the roofs that cast them. Parts begin a few units under the old top, which hides the
 * seam.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "tools/world/Builder.h"

// What covers a body: each makes it higher, so that the next thing stands on top.

void Builder::Roof(Body& body, double, double) {
  static const std::map<std::string, double, std::less<>> heights = {
      {"hip", .3},   {"steep", .6},  {"dome", .46},
      {"onion", .9}, {"kettle", .7}, {"swoop", .42}};  // of the width
  constexpr double kOtherHeight = .7, kOverhang = 8;
  auto usual = heights.find(name);
  double height = Number(body.width * (usual == heights.end() ? kOtherHeight : usual->second));
  bool isRibbed = name == "dome" || name == "onion" || name == "kettle";
  std::string pattern = Pattern(isRibbed ? "rib" : "tile"), colour = Colour(0, "roof");
  // A level 1 building without colours of its own gets straw thatch where it would have tiles.
  if (level == 1 && colours.empty() && pattern == "tile") colour = "straw", pattern = "thatch";

  double width = body.HalfWidth(1) * 2 + 2 * kOverhang * (body.width > 44 ? 1 : .6);
  // The shadow takes the body's upper 8 units, but at most 40% of a low one: a height of 80 is
  // shaded from .9 up, a height of 10 from .6 up.
  pen.Shape(body.Slice(-1, 1, 1 - std::min(.4, 8 / body.height), 1), SHADE, 0, INK, .25);
  Body roof(body.x + offset.x, body.top - 4, width, height, name, body.round, body.round ? width * .05 : 0);
  roof.Draw(pen, {colour, pattern, Colour(1, "white"), true});
  if (level == 4 && (name == "hip" || name == "swoop" || name == "steep"))
    pen.Block(roof.x, roof.top - 3, roof.HalfWidth(1) * 2 + 6, 7, 3, "gold", 3);
  body.top = roof.top - 1;
}

// A front wall that ends in a point, with boards along the slopes.
void Builder::Gable(Body& body, double, double) {
  constexpr double kOver = 9, kBoard = 11 * 1.25;
  double w = body.HalfWidth(1), h = Number(body.width * .5), x = body.x, y = body.top - 3;
  std::string colour = level == 1 && colours.empty() ? "straw" : Colour(0, "roof");
  pen.Shape({{x - w, y}, {x, y + h}, {x + w, y}}, Colour(1, level == 1 ? "wood" : "wall"), 4);
  pen.Shape({{x - w, y}, {x + w, y}, {x + w * .8, y + 7}, {x - w * .8, y + 7}}, SHADE, 0, INK, .12);
  double peak = y + h + 6, inner = y + h * .55 + kBoard * .6;
  Path boards;
  // The path follows the underside of the boards from left to right, then their upper side back.
  // With h = 50 the lower peak is at y + 56 and the upper one at y + 69.75.
  boards.M(x - w - kOver, y - 6).Q(x - w * .45, y + h * .42, x, peak);
  boards.Q(x + w * .45, y + h * .42, x + w + kOver, y - 6).L(x + w + kOver + 3, y + 6);
  boards.Q(x + w * .5, inner, x, peak + kBoard).Q(x - w * .5, inner, x - w - kOver - 3, y + 6).Z();
  pen.Draw(boards, colour, 4);
  if (level > 2) pen.Oval(x, y + h * .42, 6, 6, "lit", 3, level == 4 ? "gold-" : INK);
  body.top = y + h + kBoard + 2;
}

void Builder::Flat(Body& body, double, double) {
  double w = body.HalfWidth(1) * 2;
  std::string colour = Colour(0, "roof");
  pen.Block(body.x, body.top + 3, w + 2, 10, 4, Dark(colour), 3.5);
  pen.Block(body.x, body.top - 4, w + 14, 11, 4, colour, 3.5);
  body.top += 9;
}

void Builder::Crenel(Body& body, double, double) {
  double w = body.HalfWidth(1) * 2 + 10;
  std::string colour = Colour(0, "wall");
  // Only even slots are filled, so an odd count puts a block at both ends: w = 100 gives 6 | 1 = 7
  // slots, with blocks in 0, 2, 4 and 6.
  int n = std::max(3, int(w / 15) | 1);
  pen.Block(body.x, body.top - 2, w, 10, 2, colour, 3.5);
  for (int i = 0; i < n; i += 2)
    pen.Block(body.x - w / 2 + w * (i + .5) / n, body.top + 6, w / n, 9, 2, colour, 3.5);
  // Without an outline and 2 units narrower on each side, this hides the lines between the blocks
  // and their base but keeps the outer ones.
  pen.Block(body.x, body.top, w - 4, 8, 1, colour, 0);
  body.top += 9;
}

void Builder::Pediment(Body& body, double, double) {
  double w = body.HalfWidth(1) + 9, h = Number(w * .42), x = body.x, y = body.top - 4;
  std::string colour = Colour(0, "white");
  pen.Block(x, y, w * 2, 9, 3, colour, 3.5);
  pen.Shape({{x - w, y + 8}, {x, y + 8 + h}, {x + w, y + 8}}, colour, 4);
  pen.Shape({{x - w * .68, y + 12}, {x, y + 3 + h * .92}, {x + w * .68, y + 12}},
            Colour(1, level < 4 ? "roof" : "gold"), 2.5);
  body.top = y + h + 7;
  if (!words.empty()) pen.Thing(words[0], x, y + 12, h * .62);
}

// A striped big top with a scalloped hem.
void Builder::Tent(Body& body, double, double) {
  double w = body.HalfWidth(1) * 2 + 14;
  std::string one = Colour(0, "red"), other = Colour(1, "white");
  pen.Shape(body.Slice(-1, 1, 1 - std::min(.4, 13 / body.height), 1), SHADE, 0, INK, .25);
  Body roof(body.x, body.top - 2, w, Number(w * .5), "hat", true, w * .05);
  roof.Draw(pen, {one, "stripe", other});
  // An odd count gives both ends of the hem the same colour: w = 140 makes 10 | 1 = 11 scallops.
  int n = std::max(5, int(w / 13) | 1);
  for (int i = 0; i < n; ++i) {
    Point p = roof.At(-1 + 2. * i / n, 0), q = roof.At(-1 + 2. * (i + 1) / n, 0);
    Path hem;
    hem.M(p).L(p.x, p.y - 5).Q((p.x + q.x) / 2, (p.y + q.y) / 2 - 15, q.x, q.y - 5).L(q).Z();
    pen.Draw(hem, i % 2 == 0 ? other : one, 2.5);
  }
  body.top = roof.top - 2;
}

void Builder::Knob(Body& body, double dx, double) {
  double x = body.x + dx, y = body.top - 3;
  pen.Block(x, y, 4, 10, 1, "gold", 2.4);
  pen.Oval(x, y + 12, 5, 5, "gold", 2.6);
  body.top += 16;
}

void Builder::Flag(Body& body, double dx, double dy) {
  double h = Number(26), x = body.x + dx, y = body.top - 3 + dy, t = y + h;
  pen.Block(x, y, 3.4, h, 1.5, level == 4 ? "gold" : "wood", 2);
  pen.Oval(x, t + 1, 3, 3, "gold", 2);
  Path cloth;
  // The cloth hangs from the upper end and keeps its size whatever h is, so a shorter pole only
  // lowers it.
  cloth.M(x + 2, t - 1).Q(x + 11, t + 3, x + 24, t - 4).L(x + 18, t - 9).L(x + 24, t - 16);
  pen.Draw(cloth.Q(x + 11, t - 10, x + 2, t - 14).Z(), Colour(0, "trim"), 2.8);
}

void Builder::Chimney(Body& body, double dx, double dy) {
  // A dx of 0 means the usual place, 28% of the width right of the middle. With h = 30, 18.6 units
  // are below the top and 11.4 stand out.
  double x = body.x + (dx != 0 ? dx : body.width * .28), h = Number(30), y = body.top - h * .62 + dy;
  pen.Block(x, y, 13, h, 2, Colour(0, "brick"), 3.5);
  pen.Block(x, y + h - 2, 18, 7, 2, "stone", 3);
  auto puff = [&](double aside, double up, double r) {
    pen.Oval(x + aside, y + h + up, r, r * .85, WHITE, 0, INK, .75);
  };
  puff(3, 14, 6);
  puff(9, 25, 8);
  puff(4, 38, 5);
}
