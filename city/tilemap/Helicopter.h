#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/ui/World.h"

enum class HelicopterMoveDirection { Up, Left, Right, Down, Forward, BackWard };
ENUM_NAMES(HelicopterMoveDirection, Up, Left, Right, Down, Forward, BackWard)

// A leg of its route: so many cells in one direction.
struct HelicopterPathUnit {
  HelicopterMoveDirection movedirection = HelicopterMoveDirection::Up;
  int unitPath = 0;
  TileLayer::Cell directionVector;
  std::shared_ptr<const Tile> helicopterTileAtThatDirection;
  double helicopterSpeedAtThatDirection = 0.15;  // seconds for a cell
};

// Stands on its cell of the tile layer beside it, takes off, flies its round a few times, lands, and rests.
// Its first leg is the take-off and its last one the landing: `route="Up 6, Right 20, Down 9, Left 20, Up 9,
// Down 6"`.
class Helicopter : public Component {
 public:
  std::vector<std::string> route;
  Vec2 startPosition;
  int numberOfRotationBeforeLand = 2;  // rounds besides the first
  double waitBeforeFlyingAgain = 3;
  float density = 100;
  bool visible = true;
  TEMPLATE_FIELDS(route, startPosition)
  OPTIONAL_FIELDS(numberOfRotationBeforeLand, waitBeforeFlyingAgain, density, visible)

  bool IsFlying() const { return isFlying; }
  TileLayer::Cell Place() const { return previousPosition; }

 private:
  void OnStart() override;
  Routine StartAnimation();
  Routine StartEngine();
  void ReadRoute();
  void Move(const HelicopterPathUnit& leg);
  std::shared_ptr<const Tile> TileOf(HelicopterMoveDirection direction, bool isStill) const;

  std::vector<HelicopterPathUnit> path;
  TileLayer::Cell previousPosition;
  bool isFlying = false;
};
