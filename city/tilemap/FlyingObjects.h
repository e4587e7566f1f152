#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Random.h"
#include "engine/ui/World.h"

// One bird, on the cells of a tile layer.
class Bird {
 public:
  Bird(TileLayer& layer, std::shared_ptr<const Tile> tile, TileLayer::Cell start, TileLayer::Cell direction,
       double refreshTime);
  // Flies on once its time has come.
  void Move(double seconds);
  double Distance() const;  // from where it began, in cells
  // Begins anew, somewhere near its first place.
  void Reset(Random& random);
  TileLayer::Cell Place() const { return previousPosition; }

 private:
  void FlyTo(TileLayer::Cell cell);

  TileLayer& tilemapLayer;
  std::shared_ptr<const Tile> selectedAnimatedTileForBird;
  TileLayer::Cell startPosition, previousPosition, direction;
  double refreshTime, _redrawTimer = 0;
};

// A flock that drifts over the tile layer beside it and comes again from near its start. `birds` are their
// first cells: x and y of each.
class FlyingObjects : public Component {
 public:
  std::vector<std::string> art;  // pictures of "CityLife" that follow each other
  std::vector<int> birds;
  Vec2 direction{1, 0};
  float animationSpeed = 3;  // pictures a second
  float density = 200;
  double birdMovingSpeed = 0.15,
         birdsResetInterval = 2;  // seconds: for a step, and before the next one comes anew
  int resetDistance = 80;         // cells
  TEMPLATE_FIELDS(art, birds)
  OPTIONAL_FIELDS(direction, animationSpeed, density, birdMovingSpeed, birdsResetInterval, resetDistance)

 private:
  void OnStart() override;
  Routine Fly();

  std::vector<Bird> flock;
  Random random;
};
