/*
 * Draws the parts that sit on the front of a body, each from an offset, the optional size and
 * words, and the level of the building. Every part is painted from back to front: shade or frame
 * first, then the filling, then small details. Door, Gate and Hatch also note in body.holes what
 * they cover, and Windows leaves those stretches free, so it has to run after them. Here y points
 * upwards, and y is mostly the foot of a part.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/world/Builder.h"

// What hangs on the front of a body.

void Builder::Door(Body& body, double dx, double dy) {
  // A given size wins over that of the level, but the door always ends at least 6 below the top of
  // the body. At level 3 and a height of 30 it is 22 wide and 24 high.
  double w = size        ? size->x
             : level < 3 ? 17
                         : 22,
         h = std::min(size        ? size->y
                      : level < 3 ? 26
                                  : 32,
                      body.height - 6);
  // `arch` is the height at which the round top begins, half a width below the upper edge: 24 - 11
  // = 13 for a door of 22 by 24. At level 1 it is the full height, which leaves the door square.
  double x = body.x + dx, y = body.y + dy, l = x - w / 2, r = x + w / 2, arch = level > 1 ? h - w / 2 : h;
  // A wide door has two wings, with a line between them and the knob close to it. Step and carpet
  // are for doors near the ground, not for those higher up.
  bool isWide = w > 19, isOnGround = y < 8;
  body.holes.push_back({l - 4, r + 4, y + h});
  // Drawn before the frame, so that the frame stands on the step.
  if (level > 2 && isOnGround) pen.Block(x, y - 5, w + 16, 6, 2, "stone", 3);
  Path frame, door;
  frame.M(l - 3, y).L(l - 3, y + arch).Q(l - 3, y + h + 4, x, y + h + 4).Q(r + 3, y + h + 4, r + 3, y + arch);
  door.M(l, y).L(l, y + arch).Q(l, y + h, x, y + h).Q(r, y + h, r, y + arch).L(r, y).Z();
  pen.Draw(frame.L(r + 3, y).Z(), level == 1 ? "wood" : WhiteOrGold(), 3);
  pen.Draw(door, Colour(0, "trim"), 2);
  if (isWide) pen.Line({{x, y}, {x, y + h - 1}}, INK, 2);
  pen.Oval(x + (isWide ? 3.5 : w * .24), y + h * .42, 1.8, 1.8, "gold+", 1.2);
  if (level == 4 && isOnGround)
    pen.Shape({{l + 2, y}, {r - 2, y}, {r + 5, y - 11}, {l - 5, y - 11}}, "red", 2.5);
}

// A wide dark opening, for cars, boats and boilers.
void Builder::Gate(Body& body, double dx, double dy) {
  auto [w, h] = size.value_or(Point{body.width * .5, body.height * .7});
  double x = body.x + dx, y = body.y + dy, round = Says("arch") ? std::min(w / 2, 12.) : 0;
  body.holes.push_back({x - w / 2 - 3, x + w / 2 + 3, y + h});
  pen.Block(x, y, w + 8, h + 5, round > 0 ? round + 3 : 4, Colour(1, "white"), 3);
  pen.Block(x, y, w, h, round > 0 ? round : 2, Colour(0, "ink"), 2.5);
  if (!Says("shut")) return;
  // The slats lie 7 apart and stop below the upper edge: a height of 42 has five, from 7 to 35.
  for (int i = 1; i < int(h / 7); ++i)
    pen.Line({{x - w / 2 + 2, y + i * 7}, {x + w / 2 - 2, y + i * 7}}, INK, 1.5, .5);
}

// Rows of them, where no door is in the way.
void Builder::Windows(Body& body, double dx, double dy) {
  // Here the size is a number of columns and rows, not a measure.
  auto [across, up] = size.value_or(Point{2, 1});
  int columns = int(across), rows = int(up);
  bool isRound = Says("round"), isSlit = Says("slit"), isWide = Says("wide");
  bool isSquare = Says("square") || (level < 4 && !Says("arch"));
  // 3 is left free at both ends. A half width of 53 gives a wall of 100; with four columns a cell
  // is 25 and a window 15.5 wide, with middles at -37.5, -12.5, 12.5 and 37.5.
  double wall = body.HalfWidth(.5) * 2 - 6, storey = body.height / rows, cell = wall / columns;
  std::string frame = Colour(1, level == 1 ? "wood" : WhiteOrGold()), glass = Colour(0, "lit");
  for (int j = 0; j < rows; ++j)
    for (int i = 0; i < columns; ++i) {
      double u = -1 + 2 * (i + .5) / columns;
      // On a round body the sine crowds the windows towards the sides, the cosine below makes them
      // narrower there, and the sag lowers the middle ones the most.
      double x = body.x + dx + (body.round ? body.HalfWidth(.5) * std::sin(u * 1.25) * .96 : u * wall / 2);
      double y = body.y + dy + storey * (j + .52) - (body.round ? body.sag * (1 - u * u) : 0);
      double w = std::min(17., cell * .62) * (body.round ? std::cos(u * .9) : 1),
             h = std::min(21., storey * .56);
      // The words are applied in this order, so a later one overrides the sizes of an earlier one.
      if (isWide) w = cell * .84;
      if (isRound) w = h = std::min(w, h) * 1.1;
      if (isSlit) w = std::min(6., cell * .4), h = storey * .5;
      // A hole has no lower end: it blocks everything beside its top and below. With a top at 32,
      // a window whose foot is at 34 is left out and one at 35 stays.
      bool isInTheWay = std::ranges::any_of(body.holes, [&](auto& hole) {
        return x + w / 2 > hole.left && x - w / 2 < hole.right && y - h / 2 < hole.top + 3;
      });
      if (isInTheWay) continue;
      double foot = y - h / 2, l = x - w / 2, r = x + w / 2;
      if (isRound) {
        pen.Oval(x, y, w / 2 + 2.5, w / 2 + 2.5, frame, 2);
        pen.Oval(x, y, w / 2, w / 2, glass, 1.3);
        continue;
      }
      double arch = isSlit || !(isSquare || isWide) ? w / 2 : 2.5;
      // Frame and glass come from the same outline, the frame being 2.5 larger and 2 lower. An
      // arch of 3 or less is drawn as a plain rectangle.
      auto opening = [&](double more, double below) {
        double t = foot + h, a = l - more, b = r + more;
        if (arch <= 3) return Path().M(a, foot - below).H(b).V(t + more).H(a).Z();
        Path path;
        path.M(a, foot - below).L(a, t - arch).Q(a, t + more, x, t + more).Q(b, t + more, b, t - arch);
        return path.L(b, foot - below).Z();
      };
      pen.Draw(opening(2.5, 2), frame, 2);
      pen.Draw(opening(0, 0), glass, 1.3);
      pen.Shape({{x - w * .3, foot + h * .25},
                 {x - w * .3, foot + h * .6},
                 {x + w * .12, foot + h * .82},
                 {x + w * .12, foot + h * .6}},
                WHITE, 0, INK, .6);
      if (!isSlit && w > 7) pen.Block(x, foot - 4, w + 8, 4, 1.5, frame, 1.6);
      // Only the lowest row has flowers, and only in a building with one or two rows and windows
      // wide enough for the three blossoms.
      bool hasFlowers =
          level > 2 && !Says("bare") && j == 0 && rows < 3 && w > 9 && body.width < 130 && !isWide;
      if (!hasFlowers) continue;
      pen.Block(x, foot - 5, w + 4, 4, 2, "leaf", 1.5);
      double flower = x - w * .36;
      for (const char* colour : {"yellow=", "pink=", "red="}) {
        pen.Oval(flower, foot, 2.1, 2.1, colour, .8);
        flower += w * .36;
      }
    }
}

void Builder::Awning(Body& body, double dx, double dy) {
  constexpr double kHigh = 15, kOut = 6;
  double w = Number(body.width * .96), x = body.x + dx;
  // An offset of 0 means that none was given; any other replaces the usual height instead of
  // adding to it. A body 50 high has its awning at 31, one of 100 at 40.
  double y = body.y + (dy != 0 ? dy : std::min(body.height * .62, 40.));
  // The lowest bit makes the number odd, so both outer strips have the first colour: a width of 85
  // gives 8 | 1 = 9.
  int n = std::max(5, int(w / 10) | 1);
  pen.Draw(Path().M(x - w / 2, y - 9).H(x + w / 2).V(y).H(x - w / 2).Z(), SHADE, 0, INK, .22);
  for (int i = 0; i < n; ++i) {
    double p = -1 + 2. * i / n, q = -1 + 2. * (i + 1) / n;
    // Goes from -1 at the left to 1 at the right. With `out` the same u lies farther outside,
    // which spreads the strips towards their lower edge.
    auto at = [&](double u, double out) { return x + u * (w / 2 + out); };
    Path strip;
    strip.M(at(p, 0), y + kHigh).L(at(q, 0), y + kHigh).L(at(q, kOut), y);
    strip.Q((at(p, kOut) + at(q, kOut)) / 2, y - 9, at(p, kOut), y).Z();
    pen.Draw(strip, i % 2 ? Colour(1, "white") : Colour(0, "trim"), 1.8);
  }
  pen.Shape({{x - w / 2, y + kHigh}, {x + w / 2, y + kHigh}, {x + w / 2 + kOut, y}, {x - w / 2 - kOut, y}},
            NONE, 3.2);
}

void Builder::Columns(Body& body, double, double) {
  int n = int(Number(4));
  double w = body.width * .92, h = body.height - 6, y = body.y;
  std::string colour = Colour(0, "white"), ends = level < 4 ? colour : "gold";
  pen.Shape(body.Slice(-.96, .96, .02, .96), SHADE, 0, INK, .22);
  for (int i = 0; i < n; ++i) {
    // The outer columns stand 6 inside the ends and the others share the space between. Dividing
    // by n - 1 needs at least two of them.
    double x = body.x - w / 2 + 6 + (w - 12) * i / (n - 1);
    pen.Block(x, y, 10, h, 2, colour, 3);
    pen.Block(x, y, 14, 6, 2, ends, 2.5);
    pen.Block(x, y + h - 6, 14, 7, 2, ends, 2.5);
    pen.Line({{x + 2, y + 8}, {x + 2, y + h - 8}}, INK, 1.5, .2);
  }
}

void Builder::Balcony(Body& body, double dx, double dy) {
  double w = Number(body.width * .7), x = body.x + dx, y = body.y + (dy != 0 ? dy : body.height * .5);
  std::string colour = Colour(0, WhiteOrGold());
  int n = int(w / 9);
  pen.Block(x, y - 5, w + 6, 6, 2, colour, 3);
  pen.Block(x, y, w, 10, 1, SHADE, 0, INK, .22);
  // One post more than there are gaps: a width of 65 has seven gaps and eight posts. The rail
  // comes last and covers their tops.
  for (int i = 0; i <= n; ++i) {
    double post = x - w / 2 + w * i / n;
    pen.Line({{post, y}, {post, y + 9}}, Light(colour), 2.6);
  }
  pen.Block(x, y + 8, w + 4, 4, 2, colour, 2.5);
}

// A slide that winds around a tower.
void Builder::Spiral(Body& body, double, double) {
  int n = int(Number(3));
  std::string colour = Colour(0, "trim");
  for (int i = 0; i < n; ++i) {
    // Each turn falls from the left to the right. With three turns the first goes from about .31
    // of the height down to .14, and later turns lie over the lower ones.
    Point p = body.At(-1, .14 + .8 * (i + .62) / n), q = body.At(1, .14 + .8 * i / n);
    Path turn = Path().M(p.x - 5, p.y).Q(body.x, p.y - 16, q.x + 5, q.y);
    pen.Draw(turn, NONE, 15);
    pen.Draw(turn, NONE, 10, Full(colour));
    pen.Draw(turn, NONE, 4, Light(colour));
  }
}

// The dots of a die on a wall.
void Builder::Pips(Body& body, double, double dy) {
  int n = int(Number(5));
  double r = body.width * .085;
  Points corners = {{-1, 1}, {1, 1}, {-1, -1}, {1, -1}}, pips;
  if (n == 3) pips = {{-1, 1}, {1, -1}};
  if (n > 3) pips = corners;
  // An odd number has a dot in the middle: 1 has it alone, 3 adds it to the diagonal and 5 to the
  // four corners.
  if (n % 2) pips.insert(pips.begin() + long(pips.size() / 2), {0, 0});
  for (auto [i, j] : pips)
    pen.Oval(body.x + i * body.width * .29, body.y + body.height / 2 + j * body.height * .28 + dy, r, r,
             Colour(0, INK), 0);
}

void Builder::Clock(Body& body, double dx, double dy) {
  double r = Number(22) / 2, x = body.x + dx, y = body.y + body.height * .72 + dy;
  pen.Oval(x, y, r + 3, r + 3, Colour(0, "gold"), 3);
  pen.Oval(x, y, r, r, "white", 2);
  pen.Line({{x, y}, {x, y + r * .65}}, INK, 2.4);
  pen.Line({{x, y}, {x + r * .5, y - r * .15}}, "red=", 2.2);
}

void Builder::Banner(Body& body, double dx, double dy) {
  double x = body.x + dx, y = body.y + body.height * .9 + dy, h = Number(34);
  // The cloth hangs down from y, and its lower edge is notched by 7 in the middle.
  pen.Draw(Path().M(x - 8, y).H(x + 8).V(y - h).L(x, y - h + 7).L(x - 8, y - h).Z(), Colour(0, "trim"), 3);
  pen.Block(x, y - 1, 21, 4, 2, "gold", 2);
  if (words.empty()) return pen.Oval(x, y - h * .4, 3.4, 3.4, "gold+", 0);
  pen.Thing(words[0], x, y - h * .62, 13);
}

// A string of bulbs along the top edge.
void Builder::Lights(Body& body, double, double dy) {
  constexpr const char* colours[] = {"yellow+", "red+", "sky+", "lime+"};
  // `w` is half the width here, so the n bulbs are 2 * w / n apart: five of them, 18 apart, for
  // 45.
  double y = body.y + body.height * .97 + dy, w = body.HalfWidth(1) * 1.04;
  int n = std::max(3, int(w / 9));
  auto at = [&](double i) { return body.x - w + 2 * w * i / n; };
  Path string;
  string.M(at(0), y);
  for (int i = 0; i < n; ++i) string.Q(at(i + .5), y - 8, at(i + 1), y);
  pen.Draw(string, NONE, 1.8);
  // The string sinks to 4 below y between two knots, half as far as its control point, so a bulb
  // at 6 below hangs right under it.
  for (int i = 0; i < n; ++i) pen.Oval(at(i + .5), y - 6, 3, 3.4, colours[i % 4], 1.6);
}

// The open counter of a stall.
void Builder::Hatch(Body& body, double dx, double dy) {
  double w = Number(body.width * .7), h = body.height * .46, x = body.x + dx,
         y = body.y + body.height * .3 + dy;
  body.holes.push_back({x - w / 2 - 4, x + w / 2 + 4, y + h});
  pen.Block(x, y, w, h, 3, "choco-", 3);
  pen.Block(x, y, w - 4, h * .6, 2, "lit", 0, INK, .35);
  // As a double, because the index minus the middle becomes negative: three goods on a width of 60
  // stand at -20, 0 and 20.
  double goods = double(words.size());
  for (size_t i = 0; i < words.size(); ++i)
    pen.Thing(words[i], x + (double(i) - (goods - 1) / 2) * w / goods, y + 1, h * .7);
  // The counter comes last and covers the feet of the goods.
  pen.Block(x, y - 6, w + 10, 7, 2, level < 3 ? "wood" : WhiteOrGold(), 3);
}

void Builder::Trim(Body& body, double, double dy) {
  pen.Block(body.x, body.y + (dy != 0 ? dy : body.height * .5) - 3, body.width + 5, 7, 3,
            Colour(0, WhiteOrGold()), 3);
}

void Builder::Hang(Body& body, double dx, double dy) {
  double k = Number(24);
  // `at` throws if the text names nothing to hang. The thing is placed by its foot, so half its
  // size is taken off to centre it on the wall.
  pen.Thing(words.at(0), body.x + dx, body.y + body.height / 2 - k / 2 + dy, k, 0, false, Colour(0, "red"));
}
