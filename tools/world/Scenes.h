#pragma once

#include <string>
#include <vector>

#include "tools/world/Business.h"
#include "tools/world/City.h"
#include "tools/world/Things.h"

// Everything that the world's texts say, and its large pictures. Which city has which business stands in the
// game's map.
struct World {
  explicit World(const std::string& assets);

  Colours colours;
  Things things;
  std::vector<Business> businesses;  // and the bank
  CityTexts cities;

  // A city's ground in one of the layouts, with all that stands still on it.
  void DrawGround(Pen& pen, const City& city, const std::string& layout) const;
  // On the map, what stands before the road on which the cars drive.
  void DrawNear(Pen& pen, const City& city) const;
  // What stands there, and those who move.
  std::vector<Figure> StillFigures(const City& city, const std::string& layout) const;
  std::vector<Figure> Movers(const City& city, const std::string& layout) const;

  // A city on the book map.
  enum class Progress { Done, Open, Locked };
  void DrawEmblem(Pen& pen, const City& city, Progress progress) const;

 private:
  Items ItemsOf(const City& city, const std::string& layout, bool moving) const;
};
