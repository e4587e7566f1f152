#pragma once

#include <vector>

#include "engine/Geometry.h"
#include "match/rules/GameTypes.h"

// How the tokens that share a cell stand on it, so that each can be seen and touched.
namespace TokenStack {

struct Slot {
  Vec2 place;  // from the cell's middle, as the screen shows it
  float scale = 1;
};

constexpr float kInBase = 1, kOnPath = 0.8f, kStacked = 0.7f;

// In the order of the tokens given. The first of each colour stand in front, beginning with the colour that
// has the turn.
std::vector<Slot> OnCell(const std::vector<EColor>& tokens, EColor inTurn);
// The i-th of so many that one colour has brought home, from the middle of the board. `side` is where its
// triangle lies: below, then with the clock.
Slot AtHome(int i, int count, int side);

}  // namespace TokenStack
