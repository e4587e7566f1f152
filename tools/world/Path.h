#pragma once

#include <string>
#include <string_view>
#include <vector>

// Heights grow upwards everywhere in the world's drawings.
struct Point {
  double x = 0, y = 0;
};
using Points = std::vector<Point>;

// An outline, made of the strokes of SVG: Path().M(0, 0).L(10, 0).Q(10, 10, 0, 10).Z()
class Path {
 public:
  // 'M', 'L', 'Q', 'C' with one to three points, or 'Z'.
  struct Stroke {
    char kind;
    Points points;
  };

  static Path Line(const Points& points);
  static Path Shape(const Points& points) { return Line(points).Z(); }
  // "M 0 0 H 10 Q 10 10 0 10 Z", also with the letters close to the numbers. Throws when it is no path.
  static Path From(std::string_view text);

  Path& M(double x, double y) { return Add('M', {{x, y}}); }
  Path& M(Point p) { return Add('M', {p}); }
  Path& L(double x, double y) { return Add('L', {{x, y}}); }
  Path& L(Point p) { return Add('L', {p}); }
  Path& H(double x) { return L(x, end.y); }
  Path& V(double y) { return L(end.x, y); }
  Path& Q(double ax, double ay, double x, double y) { return Add('Q', {{ax, ay}, {x, y}}); }
  Path& Q(Point a, Point to) { return Add('Q', {a, to}); }
  Path& C(double ax, double ay, double bx, double by, double x, double y) {
    return Add('C', {{ax, ay}, {bx, by}, {x, y}});
  }
  Path& Z() { return Add('Z', {}); }
  Path& Append(const Path& other);

  Path& Add(char kind, Points points);
  const std::vector<Stroke>& Strokes() const { return strokes; }

 private:
  std::vector<Stroke> strokes;
  Point end;
};
