#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tools/world/Path.h"

class Colours;
class Pen;

// The small drawings: a burger, a palm, a car. things.txt has one shape a sentence, on a field of 100 units
// with the foot at 0 0; the few that are easier said in code stand in CodedThings.cpp.
class Things {
 public:
  Things(const std::string& file, const Colours& colours);

  bool Has(std::string_view name) const;
  std::vector<std::string> Names() const;
  double SizeOnMap(std::string_view name) const;
  void Draw(Pen& pen, const std::string& name) const;

 private:
  struct Shape {
    std::string where;
    char kind;  // as things.txt calls it
    std::vector<double> numbers;
    Path path;
    std::string word;  // its colour, or another thing
  };
  struct Thing {
    double size = 60;
    std::vector<Shape> shapes;
  };
  static Shape Read(const std::string& sentence, const std::string& where);
  static void Draw(Pen& pen, const Shape& shape);

  std::map<std::string, Thing, std::less<>> things;
};

using CodedThing = void (*)(Pen&);
const std::map<std::string, CodedThing, std::less<>>& CodedThings();
