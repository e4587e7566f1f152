#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Random.h"
#include "city/tilemap/GridTransform.h"
#include "engine/ui/World.h"

// One look of a car or a walker, from each side: driving down, to the left, to the right, up.
struct MovingObjectTiles {
  enum Side { Down, Left, Right, Up };
  std::string Name;
  std::vector<std::shared_ptr<const Tile>> Tiles;
};

// Moves from cell to cell: a car on a straight road, to and fro on its own lane, or whoever follows a chain
// of roads, always to the right or up. It waits while anything stands in the cells ahead, and takes another
// look each time it begins anew.
class Vehicle {
 public:
  using Looks = std::vector<MovingObjectTiles>;
  // What it is drawn on and the looks that it has are its manager's and outlive it.
  Vehicle(TileLayer& layer, const Looks& looks, Random& random, double RefreshTime);

  // A box at least five cells long is a road; in a smaller one nothing moves.
  void SetRoad(const GridTransform& road, bool forward);
  void SetConnectedRoad(std::vector<GridTransform> roads);
  void SetCurrentPos(int x, int y);  // from the corner of its road
  void Tick(double seconds);

  bool visible = true;
  bool IsStopped() const { return stopMovement; }
  TileLayer::Cell Cell() const { return CurrentPos; }

 private:
  bool IsBlocked() const;
  void Step();
  void StepForward(bool isHorizontal);
  void StepBackward(bool isHorizontal);
  void Paint(MovingObjectTiles::Side side);
  void TakeLook();

  TileLayer& layer;
  const Looks& looks;
  Random& random;
  const MovingObjectTiles* look = nullptr;
  double RefreshTime, RedrawTimer = 0;
  std::vector<GridTransform> roads;  // one, or a chain
  size_t CurrentRoadIndex = 0;
  bool isChain = false, switchDirection = true, stopMovement = false, isPainted = false;
  int currentPosX = 0, currentPosY = 0;
  TileLayer::Cell CurrentPos, direction;
};
