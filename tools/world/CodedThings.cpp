/*
 * Draws the things whose shapes come from loops, curves and chance, and offers them by name
 * through CodedThings. Each function paints with the pen from back to front, so the order of the
 * calls decides what covers what. Burst and Foam are shared by several pictures. The random
 * numbers start from fixed seeds, so a thing looks the same each time it is drawn.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "base/Random.h"
#include "tools/world/Pen.h"
#include "tools/world/Things.h"

// Things that are easier said in code than in things.txt.
namespace {

using std::numbers::pi;

// The loops below give the numbers other meanings through their own names: splinters use the third
// as a turn, and the masts of the wreck read x, turn and length.
struct Spot {
  double x, y, size;
};

void FerrisWheel(Pen& pen) {
  constexpr int kCars = 8;
  constexpr double kRim = 40, kHub = 56;
  for (int side : {-1, 1}) {
    // A wide dark line with a narrower one on top leaves an outline of 2.25 on both sides; the rim
    // is made the same way.
    pen.Line({{side * 26., 0}, {0, kHub}}, INK, 9);
    pen.Line({{side * 26., 0}, {0, kHub}}, "white=", 4.5);
  }
  pen.Oval(0, kHub, kRim, kRim, NONE, 9);
  pen.Oval(0, kHub, kRim, kRim, NONE, 4.5, "own+");
  pen.Oval(0, kHub, 28, 28, NONE, 3, "own=");
  auto carAt = [&](int i) {
    // The .39 is about half of the step between two cars, so none hangs exactly at the top or the
    // side. The step of pi / 4 fits eight cars and has to change with kCars.
    double angle = pi * i / 4 + .39;
    return Point{kRim * std::cos(angle), kHub + kRim * std::sin(angle)};
  };
  // All spokes come before the first car, so that the cars cover their ends.
  for (int i = 0; i < kCars; ++i) pen.Line({{0, kHub}, carAt(i)}, "own=", 3);
  for (int i = 0; i < kCars; ++i) {
    constexpr const char* colours[] = {"red", "yellow", "sky", "lime"};
    auto [x, y] = carAt(i);
    pen.Block(x, y - 11, 13, 10, 4, colours[i % 4], 2.4);
    pen.Draw(Path().M(x - 8, y - 2).Q(x, y + 7, x + 8, y - 2).Z(), colours[i % 4], 2.4);
  }
  pen.Thing("star", 0, 46, 20);
}

void MillSails(Pen& pen) {
  for (int i = 0; i < 4; ++i) {
    Place sail(pen, 0, 0, 1, i * 90 + 24);
    pen.Block(0, 0, 4, 50, 1, "wood", 2);
    pen.Block(8, 12, 14, 36, 2, "white", 2.6);
    for (double j : {1, 2, 3}) pen.Line({{2, 12 + j * 9}, {14, 12 + j * 9}}, "stone-", 1.6);
  }
  pen.Oval(0, 0, 6, 6, "gold", 2.6);
}

// A ragged star.
void Burst(Pen& pen, Spot at, int points, const std::string& colour, double outline, uint64_t seed) {
  Random random(seed);
  Points corners;
  for (int i = 0; i < 2 * points; ++i) {
    double angle = pi * i / points + .2, reach = at.size * (i % 2 ? random.Between(.86, 1.1) : .6);
    corners.push_back({at.x + reach * std::cos(angle), at.y + reach * std::sin(angle)});
  }
  pen.Shape(corners, colour, outline);
}

void Explosion(Pen& pen) {
  // Nine puffs, .7 radians apart, go just about once around.
  for (int i = 0; i < 9; ++i)
    pen.Oval(44 * std::cos(i * .7), 50 + 38 * std::sin(i * .7), 17 + i % 3 * 3, 16, "slate", 0, INK, .55);
  // From the largest to the smallest, or the later ones would be hidden. Each has its own seed and
  // number of points, so their teeth do not line up.
  Burst(pen, {0, 50, 52}, 11, "red", 3.5, 1);
  Burst(pen, {0, 50, 40}, 10, "orange", 0, 3);
  Burst(pen, {0, 50, 29}, 9, "yellow", 0, 5);
  Burst(pen, {0, 50, 15}, 8, "white", 0, 7);
  for (auto [x, y, turn] : {Spot{-46, 92, 20}, Spot{50, 88, -30}, Spot{54, 14, 40}}) {
    Place splinter(pen, x, y, 1, turn);
    pen.Block(0, 0, 5, 15, 1, "wood", 2);
  }
}

void Smoke(Pen& pen) {
  for (auto [x, y, size] :
       {Spot{-6, 12, 16}, Spot{10, 24, 15}, Spot{-8, 42, 19}, Spot{9, 60, 17}, Spot{-4, 82, 13}})
    pen.Oval(x, y, size, size * .9, x > 0 || y > 80 ? "slate+" : "slate", 0, INK, .6);
}

// Three humps run along the upper edge from left to right, and the way back is a flat curve below.
// Being drawn after a hull, it hides where the hull meets the water.
void Foam(Pen& pen, double w, double y = 0) {
  Path path;
  path.M(-w, y).Q(-w * .6, y + 9, -w * .3, y + 3).Q(0, y + 10, w * .3, y + 3).Q(w * .6, y + 9, w, y);
  pen.Draw(path.Q(w * .7, y - 13, 0, y - 13).Q(-w * .7, y - 13, -w, y).Z(), "water+", 0);
  pen.Line({{-w * .7, y - 4}, {-w * .2, y - 7}, {w * .3, y - 6}, {w * .75, y - 4}}, "white", 2.4);
}

void FiringShip(Pen& pen) {
  pen.Thing("hull", 3, 1, 100, -4);
  Foam(pen, 76);
  for (int i = 0; i < 3; ++i) {
    double x = -28 + 19 * i;
    pen.Oval(x - 6, 2 - i % 2 * 3, 10, 7, "white", 0, INK, .8);
    Burst(pen, {x, 9, 13}, 8, "orange", 2.5, uint64_t(i) + 1);
    // The seed and the points are those of the orange burst, so the yellow one is its exact copy
    // at 7 / 13 of the size.
    Burst(pen, {x, 9, 7}, 8, "yellow+", 0, uint64_t(i) + 1);
  }
  for (auto [x, y, size] : {Spot{-60, 52, 7}, Spot{-72, 70, 9}, Spot{-84, 92, 6}})
    pen.Oval(x, y, size, size, "stone+", 0, INK, .8);
  pen.Thing("cannonball", -92, 98, 17);
}

void SinkingShip(Pen& pen) {
  {
    Place water(pen);
    pen.KeepAbove(Pen::Level(2));
    pen.Thing("hull", 4, -34, 100, 26);
  }
  Foam(pen, 84);
  pen.Thing("barrel", -58, -6, 22, 70);
  pen.Thing("lifebuoy", 60, -10, 20);
  for (auto [x, y, size] :
       {Spot{-26, 14, 5}, Spot{-34, 24, 4}, Spot{44, 16, 5}, Spot{50, 28, 3.4}, Spot{-20, 32, 3}})
    pen.Oval(x, y, size, size, "glass", 1.6);
}

// What lies at the shore until the ship is built.
void Wreck(Pen& pen) {
  pen.Oval(0, 0, 66, 14, "sand", 0);
  {
    Place hull(pen);
    pen.KeepAbove(Pen::Level(-2));
    // The broken upper edge, in steps 12 wide that each climb by 4 and then jump. At x = -30 the
    // step is 2.5, so the edge lies at 38 + .5 * 4 = 40. The clamp serves an x beyond the wreck.
    pen.KeepBelow([](double x) {
      constexpr double teeth[] = {30, 46, 38, 56, 36, 48, 30, 44, 34, 52, 40};
      double tooth = (x + 60) / 12;
      return teeth[std::clamp(int(tooth), 0, 9)] + (tooth - std::floor(tooth)) * 4;
    });
    pen.now.look = Look::Soot;
    pen.Thing("hull", 0, -6, 100, 9);
  }
  for (auto [x, turn, length] : {Spot{-22, -22, 60}, Spot{22, 18, 46}}) {
    Place mast(pen, x, 10, 1, turn);
    pen.Block(0, 0, 6, length, 2, "wood", 2.6);
  }
  pen.Draw(Path::From("M-34 60L-6 66L-12 44Q-20 50 -26 42Z"), "cream", 2.8);
  pen.Thing("rock", -52, -6, 34);
  pen.Thing("rock", 48, -8, 40);
  pen.Thing("barrel", 18, -10, 24, 80);
  pen.Thing("skull", -16, -10, 22);
}

// One half of the clouds that cover the screen: 100 wide, 240 high and more, its soft side on the right. The
// other half is its mirror.
void CloudCurtain(Pen& pen) {
  pen.Draw(Path::From("M-60 -10H38V250H-60Z"), "#F4FAFF", 0);
  struct Layer {
    const char* colour;
    double aside, size;
  };
  // From the back to the front: the darkest layer is the largest and is pushed 6.3 to the right
  // and 9 down, so it shows as a rim beside the white one.
  for (auto [colour, aside, size] :
       {Layer{"#A9CBF5", 9, 1.06}, Layer{"#CFE4FF", 4, 1}, Layer{"#FFFFFF", 0, .93}}) {
    Random random(4);  // the same puffs in every layer
    for (int i = 0; i < 13; ++i) {
      double r = random.Between(15, 24), x = 34 + random.Between(-5, 9) + aside * .7;
      pen.Oval(x, 250 - i * 21 - aside, r * size, r * size * .92, colour, 0);
    }
  }
  for (auto [x, y, r] :
       {Spot{-30, 20, 20}, Spot{2, 42, 16}, Spot{-22, 70, 22}, Spot{10, 96, 15}, Spot{-34, 118, 18},
        Spot{-2, 140, 21}, Spot{-28, 176, 20}, Spot{8, 196, 16}, Spot{-20, 226, 20}})
    for (double lower : {3.5, 0.})
      for (auto [u, v, size] : {Spot{-.9, -.2, .7}, Spot{0, 0, 1}, Spot{.9, -.25, .65}})
        pen.Oval(x + u * r, y + v * r - lower, r * size, r * size * .8, lower > 0 ? "#DCEBFF" : "#FFFFFF", 0);
}

}  // namespace

// Built at the first call and kept until the program ends, so the reference stays good.
// std::less<> allows a search by string_view without making a string.
const std::map<std::string, CodedThing, std::less<>>& CodedThings() {
  static const std::map<std::string, CodedThing, std::less<>> all = {
      {"curtain", CloudCurtain}, {"explosion", Explosion},  {"ferris", FerrisWheel}, {"sails", MillSails},
      {"shipfire", FiringShip},  {"shipsink", SinkingShip}, {"smoke", Smoke},        {"wreck", Wreck},
  };
  return all;
}
