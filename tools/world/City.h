#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/world/Pen.h"

class Things;

constexpr double kPageWidth = 1080, kPageHeight = 1920;  // of a ground, its upper left corner at 0 0
constexpr double kCarsDrive = 1288;                      // how far down the map's straight road lies

// Something on a ground, as cities.txt places it: a road, a lake, or things at their places.
struct Item {
  std::string word;
  Path path;      // of roads and rivers
  Points places;  // a lake and a square have their middle and their half sizes
  double width = 0;
  std::string colour;
  bool isWay = false;  // one of them, that goes from place to place and back
};
using Items = std::vector<Item>;

struct City {
  std::string name;
  std::string sea, rim, land, road, edge, marks;
  std::map<std::string, std::string> cast;  // what stands for TREE, LAMP and the like here
  Items own;
  // As the game's map has it.
  std::string slug;
  std::vector<std::string> businesses;  // in the order in which they are built
};

struct CityTexts {
  std::map<std::string, Items> layouts;     // the same for every city
  std::vector<City> cities;                 // in the order of the journey
  std::map<std::string, Point> structures;  // where each stands on the map
};
CityTexts ReadCities(const std::string& file, const Colours& colours, const Things& things);

// A flat island seen from above and a little from the front: round for nature, nearly square for a quay.
class Island {
 public:
  Island(Point middle, Point reach, const std::string& edge, double deep = 1);
  // Going around, first to the right and then to the front; `out` is beyond the rim, `below` down its wall.
  Point At(double angle, double out = 0, double below = 0) const;
  Points Rim(double out = 0, double below = 0) const;
  bool Has(Point point, double out) const;

  const Point middle, reach;
  const double deep;  // how high its wall is

 private:
  bool isQuay;
  double turn;
};

// Something that stands on a ground or moves about there, as one city shows it: no two people look alike.
struct Figure {
  std::string thing;
  Point at;
  double size = 0;
  bool isMirrored = false;
  std::map<std::string, std::string> palette;
  Points way;  // where it goes, if anywhere

  void Draw(Pen& pen) const;
  bool HasShadow() const;
};
std::vector<Figure> FiguresOf(const City& city, const Items& items, const Things& things);
// People, animals and cars: they have pictures of their own, so that the game can let them walk.
bool Moves(const Item& item);

void DrawSea(Pen& pen, const City& city);
// Sea, shore, land, water and roads.
void DrawSoil(Pen& pen, const City& city, const Items& items, const Island& island, bool hasSea = true);
