/*
 * Puts vehicles and walkers on a tile layer. `TileMovers::OnStart` builds the tiles of each look
 * and calls the subclass's `SetUp`, which turns lists of numbers into boxes of cells and adds a
 * `Vehicle` for each lane or chain; `OnBeat` then ticks them all.
 */
#include "city/tilemap/MetaCityMovingObjects.h"

#include "base/Text.h"
#include "city/tilemap/CityBeat.h"
#include "engine/template/Templates.h"

COMPONENT(MetaCityMovingObjects);
COMPONENT(MetaCityNPCObjects);

namespace {

constexpr double kWalkerSteps = 0.25;  // seconds for a cell

std::vector<GridTransform> Boxes(const std::vector<int>& numbers) {
  std::vector<GridTransform> boxes;
  // Four numbers make a box and a remainder is dropped: "2 37 62 5" is 62 cells wide and 5 high.
  for (size_t i = 0; i + 4 <= numbers.size(); i += 4)
    boxes.push_back({numbers[i], numbers[i + 1], 0, numbers[i + 2], numbers[i + 3], 1});
  return boxes;
}

}  // namespace

void TileMovers::OnStart() {
  for (auto& name : looks) {
    MovingObjectTiles look{name, {}};
    // The order is that of `MovingObjectTiles::Side`. Left and right share a picture; the left one
    // is made while the list holds one tile, and so is mirrored.
    for (const char* side : {"front", "side", "side", "back"})
      look.Tiles.push_back(
          std::make_shared<Tile>(Tile{.name = name,
                                      .art = {"CityLife/" + Replace(name, "*", side) + ".png"},
                                      .density = density,
                                      .below = kBelowFoot / density,
                                      .isMirrored = look.Tiles.size() == MovingObjectTiles::Left}));
    tiles.push_back(std::move(look));
  }
  // Only now, since each vehicle picks a look when it is built and keeps a pointer into `tiles`.
  SetUp();
}

Vehicle& TileMovers::Add(double refreshTime) {
  // The reference holds only until the next `Add`, which may move the vector's elements.
  return movers.emplace_back(*Get<TileLayer>(), tiles, random, refreshTime);
}

void TileMovers::OnBeat() {
  if (!CityBeat::IsNow()) return;
  for (auto& mover : movers) mover.Tick(CityBeat::kSeconds);
}

void MetaCityMovingObjects::SetUp() {
  for (auto& road : Boxes(roadsInX)) {
    AddCar(road, random.Below(road.sizeX), 1, false);
    AddCar(road, random.Below(road.sizeX), 3, true);
  }
  for (auto& road : Boxes(roadsInY)) {
    AddCar(road, 3, random.Below(road.sizeY), false);
    AddCar(road, 1, random.Below(road.sizeY), true);
  }
  if (!connectedRoads.empty())
    Add(random.Between(RedrawTimeMin, RedrawTimeMax)).SetConnectedRoad(Boxes(connectedRoads));
}

void MetaCityMovingObjects::AddCar(const GridTransform& road, int x, int y, bool forward) {
  Vehicle& car = Add(random.Between(RedrawTimeMin, RedrawTimeMax));
  car.SetRoad(road, forward);
  car.SetCurrentPos(x, y);
}

void MetaCityNPCObjects::SetUp() {
  if (!footpaths.empty()) Add(kWalkerSteps).SetConnectedRoad(Boxes(footpaths));
}
