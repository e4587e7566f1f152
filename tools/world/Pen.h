#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>

#include "tools/world/Colours.h"
#include "tools/world/Path.h"

class Things;

// INK is the colour of all outlines, NONE leaves a shape empty; a colour like "#FFFFFF" is taken as it is.
inline constexpr const char *INK = "INK", *NONE = "none", *WHITE = "#fff", *SHADE = "#2A1A57";

struct Box {
  double left = 1e9, low = 1e9, right = -1e9, high = -1e9;
};

// Draws. Whatever the size, the turn or the mirror of a thing, its outline keeps its width and its light
// comes from above.
class Pen {
 public:
  using Edge = std::function<double(double x)>;

  Pen(const Colours& colours, const Things& things) : colours(&colours), things(&things) {}
  // An empty sheet, to try something out.
  Pen Another() const { return {*colours, *things}; }

  void Draw(const Path& path, const std::string& fill, double outline = 3, const std::string& line = INK,
            double opacity = 1);
  void Shape(const Points& points, const std::string& fill, double outline = 3, const std::string& line = INK,
             double opacity = 1) {
    Draw(Path::Shape(points), fill, outline, line, opacity);
  }
  void Line(const Points& points, const std::string& colour, double width, double opacity = 1) {
    Draw(Path::Line(points), NONE, width, colour, opacity);
  }
  void Oval(double x, double y, double halfWidth, double halfHeight, const std::string& fill,
            double outline = 3, const std::string& line = INK, double opacity = 1);
  // x is the middle, y the foot.
  void Block(double x, double y, double width, double height, double round, const std::string& fill,
             double outline = 3, const std::string& line = INK, double opacity = 1);
  // A drawing of things.txt with its foot there; `own` is its colour.
  void Thing(const std::string& name, double x = 0, double y = 0, double size = 100, double turn = 0,
             bool flip = false, const std::string& own = {});

  // What the next drawings are like; a Place gives it back.
  struct State {
    double a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;  // from here to the sheet
    double size = 1;
    std::map<std::string, std::string> palette;  // "own" and the like stand for other colours
    Look look = Look::Plain;
    Edge low, high;  // only what lies between is drawn
  };
  State now;
  // Only what lies above or below an edge, in the units of this place. So ships sink, walls break off and
  // houses grow.
  void KeepAbove(const Edge& edge) { now.low = OnSheet(edge); }
  void KeepBelow(const Edge& edge) { now.high = OnSheet(edge); }
  static Edge Level(double height) {
    return [height](double) { return height; };
  }

  const Box& Reach() const { return reach; }
  const std::string& Drawn() const { return drawn; }
  // The whole drawing, with the gradients that it uses.
  std::string Svg(const Box& seen, double scale) const;

  // Changes how the last shape was drawn: an SVG attribute more.
  void AddToLast(const std::string& attribute);

 private:
  Point At(Point p) const { return {now.a * p.x + now.c * p.y + now.e, now.b * p.x + now.d * p.y + now.f}; }
  Edge OnSheet(const Edge& edge) const;
  std::string Paint(const std::string& colour) const;
  std::string Written(Point p);
  void Add(const std::string& path, const std::string& fill, const std::string& style);
  void DrawPart(const Path& path, const std::string& fill, const std::string& stroke,
                const std::string& style);

  const Colours* colours;
  const Things* things;
  std::string drawn;
  size_t last = 0;  // where the last shape begins
  Box reach;
};

// What is drawn as long as it stands is moved, sized, turned (in degrees) and mirrored. The pen's state ends
// with it.
class Place {
 public:
  explicit Place(Pen& pen, double x = 0, double y = 0, double size = 1, double turn = 0, bool flip = false);
  ~Place() { pen.now = std::move(before); }
  Place(const Place&) = delete;
  Place& operator=(const Place&) = delete;

 private:
  Pen& pen;
  Pen::State before;
};
