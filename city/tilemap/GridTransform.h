#pragma once

#include "base/Record.h"

// A box of cells of a tile layer: its lower left cell, and how many it has to the right and up.
struct GridTransform {
  int positionX = 0, positionY = 0, positionZ = 0;
  int sizeX = 0, sizeY = 0, sizeZ = 0;
  bool operator==(const GridTransform&) const = default;

  bool HasX(int x) const { return x >= positionX && x < positionX + sizeX; }
  bool HasY(int y) const { return y >= positionY && y < positionY + sizeY; }
};
