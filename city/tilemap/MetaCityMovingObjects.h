#pragma once

#include "city/tilemap/Vehicle.h"

// Those who move on the cells of the tile layer beside them. `looks` names their pictures in the asset store;
// a star stands for "front", "side" and "back". All step together, on the city's one beat.
class TileMovers : public Component {
 public:
  std::vector<std::string> looks;
  float density = 100;  // of the pictures: see `Tile`
  TEMPLATE_FIELDS(looks)
  OPTIONAL_FIELDS(density)

 protected:
  void OnStart() override;
  void OnBeat() override;
  virtual void SetUp() = 0;
  Vehicle& Add(double refreshTime);

  Random random;

 private:
  std::vector<MovingObjectTiles> tiles;
  std::vector<Vehicle> movers;
};

// The traffic:
//
//   <tiles side="0.4"><component type="MetaCityMovingObjects" looks="car*-red car*-blue" roadsInX="2 37 62
//   5"/></tiles>
//
// Roads are boxes of cells: x, y, width, height. Two cars drive on each, one each way, and a single one
// follows the chain of connected roads.
class MetaCityMovingObjects : public TileMovers {
 public:
  double RedrawTimeMin = 0.15, RedrawTimeMax = 0.15;  // seconds for a cell
  std::vector<int> roadsInX, roadsInY, connectedRoads;
  OPTIONAL_FIELDS_BESIDE(TileMovers, RedrawTimeMin, RedrawTimeMax, roadsInX, roadsInY, connectedRoads)

 private:
  void SetUp() override;
  void AddCar(const GridTransform& road, int x, int y, bool forward);
};

// Walkers: one on its chain of footpaths.
class MetaCityNPCObjects : public TileMovers {
 public:
  std::vector<int> footpaths;
  OPTIONAL_FIELDS_BESIDE(TileMovers, footpaths)

 private:
  void SetUp() override;
};
