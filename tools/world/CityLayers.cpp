/*
 * Puts a city's map into cells of 16 units and writes it as JSON. Figures and structures pass
 * through CellOf, so the tiles and the areas share one grid. Traffic takes another way: its roads,
 * times and looks are cut out of a template's text and are in cells already. In all three cases
 * plain records are filled first and handed to ToJson at the end.
 */
#include "tools/world/CityLayers.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <sstream>

#include "base/Record.h"
#include "base/Text.h"

namespace {

constexpr double kCell = 16, kCellsBegin = -4;  // units: their side, and where the first column lies
constexpr double kAside = 112, kBelow = 56, kAbove = 120;  // how far a structure reaches from its foot

// Any name other than bank and ship counts as a business.
GridIdentifier KindOf(const std::string& structure) {
  if (structure == "bank") return GridIdentifier::Bank;
  return structure == "ship" ? GridIdentifier::Pirate : GridIdentifier::Business;
}

struct LayerTile {
  std::string name;
  int xPosition = 0, yPosition = 0;
  RECORD(name, xPosition, yPosition)
};
struct MapLayer {
  std::string layerName;
  std::vector<LayerTile> tiles;
  RECORD(layerName, tiles)
};
struct MapLayers {
  std::vector<MapLayer> layers;
  RECORD(layers)
};

struct Cells {
  int x = 0, y = 0, z = 0;
  RECORD(x, y, z)
};
struct MapArea {
  std::string name, identifierName, identifierId;
  Cells position, size;
  RECORD(name, identifierName, identifierId, position, size)
};
struct MapAreas {
  std::vector<MapArea> gridData;
  RECORD(gridData)
};

struct RoadPlace {
  int positionX = 0, positionY = 0, positionZ = 0;
  RECORD(positionX, positionY, positionZ)
};
struct RoadSize {
  int sizeX = 0, sizeY = 0, sizeZ = 1;
  RECORD(sizeX, sizeY, sizeZ)
};
struct Road {
  RoadPlace positions;
  RoadSize sizes;
  RECORD(positions, sizes)
};
struct VehicleTile {
  std::string tileName;
  RECORD(tileName)
};
struct VehicleTiles {
  std::vector<VehicleTile> attachedTiles;
  RECORD(attachedTiles)
};
struct Traffic {
  double minRedrawTime = 0, maxRedrawTime = 0;
  std::vector<Road> roadInX, roadInY;
  std::vector<VehicleTiles> vehicles;
  std::vector<std::vector<Road>> connectedRoads;
  RECORD(minRedrawTime, maxRedrawTime, roadInX, roadInY, vehicles, connectedRoads)
};

// What a template says of its traffic; empty where it leaves that to the game.
std::string TrafficSays(const std::string& city, const std::string& attribute) {
  size_t begin = city.find("\"MetaCityMovingObjects\""), end = city.find('>', begin);
  size_t at = city.find(" " + attribute + "=\"", begin);
  if (at >= end) return "";
  at = city.find('"', at) + 1;
  return city.substr(at, city.find('"', at) - at);
}

// Four numbers make a road: "0 5 20 2" lies at 0 5 and is 20 by 2. Reading stops at the end or at
// the first word that is no number, and an unfinished group is dropped. The depth keeps its
// defaults, as nothing here writes it.
std::vector<Road> RoadsIn(const std::string& boxes) {
  std::vector<Road> roads;
  std::istringstream numbers(boxes);
  for (Road road; numbers >> road.positions.positionX >> road.positions.positionY >> road.sizes.sizeX >>
                  road.sizes.sizeY;)
    roads.push_back(road);
  return roads;
}

MapLayer LayerOf(const std::string& name, const std::vector<Figure>& figures) {
  MapLayer layer{name, {}};
  for (auto& figure : figures) {
    auto cell = CellOf(figure.at);
    layer.tiles.push_back({figure.thing, cell.positionX, cell.positionY});
  }
  // Sorted by column and then by row, so the order of the figures hardly shows in the data; only
  // tiles on the same cell may come in either order.
  std::ranges::sort(layer.tiles, {}, [](auto& tile) { return std::pair(tile.xPosition, tile.yPosition); });
  return layer;
}

}  // namespace

// Places have y upwards from -kPageHeight at the lower edge, so row 0 lies there. The bank at
// {278, -640} comes to 282 / 16 = 17.6, column 18, and 1280 / 16 = row 80.
GridTransform CellOf(Point place) {
  return {.positionX = int(std::lround((place.x - kCellsBegin) / kCell)),
          .positionY = int(std::lround((place.y + kPageHeight) / kCell)),
          .sizeX = 1,
          .sizeY = 1,
          .sizeZ = 1};
}

std::vector<AreaIdentifier> AreasOf(const CityTexts& texts) {
  std::vector<AreaIdentifier> areas;
  for (auto& [name, foot] : texts.structures) {
    // The box begins at its lower left corner, aside of and below the foot. For the bank that is
    // {166, -696}, cell 11 77, with a size of 14 by 11 cells.
    GridTransform box = CellOf({foot.x - kAside, foot.y - kBelow});
    box.sizeX = int(2 * kAside / kCell);
    box.sizeY = int((kBelow + kAbove) / kCell);
    areas.push_back({name, KindOf(name), name, {box}});
  }
  return areas;
}

std::string CreateJsonInfoForMetacity(const World& world, const City& city) {
  MapLayers map{
      {LayerOf("ground", world.StillFigures(city, "map")), LayerOf("walkers", world.Movers(city, "map"))}};
  return ToJson(map) + "\n";
}

std::string AreasAsData(const World& world) {
  MapAreas map;
  for (auto& area : AreasOf(world.cities)) {
    auto& box = area.Box();
    map.gridData.push_back({area.name,
                            std::string(NameOf(area.gridIdentifier)),
                            area.uniqueId,
                            {box.positionX, box.positionY, box.positionZ},
                            {box.sizeX, box.sizeY, box.sizeZ}});
  }
  return ToJson(map) + "\n";
}

std::string TrafficAsData(const std::string& city) {
  constexpr double kUsual = 0.15;  // seconds for a cell
  auto secondsOf = [&](const char* attribute) {
    std::string said = TrafficSays(city, attribute);
    return said.empty() ? kUsual : std::atof(said.c_str());
  };
  Traffic traffic{.minRedrawTime = secondsOf("RedrawTimeMin"),
                  .maxRedrawTime = secondsOf("RedrawTimeMax"),
                  .roadInX = RoadsIn(TrafficSays(city, "roadsInX")),
                  .roadInY = RoadsIn(TrafficSays(city, "roadsInY"))};
  // The connected roads form a single chain; without any, the list stays empty instead of holding
  // an empty chain.
  if (auto chain = RoadsIn(TrafficSays(city, "connectedRoads")); !chain.empty())
    traffic.connectedRoads.push_back(chain);
  std::istringstream looks(TrafficSays(city, "looks"));
  for (std::string look; looks >> look;) {
    auto& tiles = traffic.vehicles.emplace_back().attachedTiles;
    // The star in a look stands for the side: "car_*" gives car_front, car_side twice and
    // car_back, in this order.
    for (auto side : {"front", "side", "side", "back"}) tiles.push_back({Replace(look, "*", side)});
  }
  return ToJson(traffic) + "\n";
}
