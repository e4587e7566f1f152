#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/world/Pen.h"

// Walls, towers, roofs and domes are one drawing: a half width for every height. Doors, windows and roofs
// find their place on it.
class Body {
 public:
  // A shape is a profile by its name. A round body's rows sag in the middle, by a part of its width unless
  // `sag` says how much.
  Body(double x, double y, double width, double height, const std::string& shape = "wall", bool round = false,
       double sag = -1);
  static bool HasShape(std::string_view name);
  static bool HasPattern(std::string_view name);

  double x, y, width, height;  // of the middle of its foot
  double top;                  // where the next body stands
  bool round;
  double sag;
  struct Hole {
    double left, right, top;
  };
  std::vector<Hole> holes;  // of doors: no window goes there

  // Half as wide as the body is at a height from 0 to 1.
  double HalfWidth(double t) const;
  // A point on its front: u runs from -1 to 1.
  Point At(double u, double t) const;
  // The part of the front from u to v and from a height to another.
  Points Slice(double u, double v, double from = 0, double to = 1) const;
  Points Row(double t, double u = -1, double v = 1) const;
  // As many heights as its outline needs.
  std::vector<double> Heights(double from, double to) const;

  struct Paint {
    std::string colour, pattern = "plain", second = "white";
    bool isLipped = false;  // darker along the foot, as roofs are
  };
  Body& Draw(Pen& pen, const Paint& paint);

 private:
  double (*profile)(double t);
  bool isStraight;
};
