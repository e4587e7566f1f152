#pragma once

#include <string>
#include <string_view>

class Pen;

// The ground that a building stands on tells its level too: earth, sand, stone, and at last a podium in the
// colours of the business.
struct Podium {
  std::string edge, edgePattern, edgeSecond;        // the front wall, with its ornament running around
  std::string paving, pavingPattern, pavingSecond;  // the top
  std::string lamp, planter;                        // what stands on it

  static bool HasEdge(std::string_view pattern);
  static bool HasPaving(std::string_view pattern);

  // `left` and `right`: how far the building reaches.
  void Draw(Pen& pen, int level, double left, double right) const;
  // In front of the building: planters, and lamps at last.
  void Dress(Pen& pen, int level, double left, double right) const;

 private:
  void DrawEdge(Pen& pen, double x, double y, double w, double h, double deep, bool isPlain) const;
  void Pave(Pen& pen, double x, double y, double w, double h) const;
};
