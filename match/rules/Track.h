#pragma once

#include <array>
#include <utility>

#include "match/rules/GameTypes.h"

// The board as the rules see it. Every seat walks from its own start cell: 0 to 50 on the common lap, 51 to
// 55 up its home column, 56 home; -1 is the base. In the quick rules a seat that has killed nobody finds its
// column locked and goes on round the lap: then its last cell before the start is 57.
//
// Cells have one id whoever stands on them: 0 to 51 for the common lap, beginning at red's start, and then
// each colour's own column and home.
namespace Track {

constexpr int kBase = -1, kColumn = 51, kHome = 56, kLapEnd = 57;
constexpr int kLap = 52, kOwnCells = 6, kCells = kLap + 4 * kOwnCells, kTokens = 4;

constexpr int CellOf(EColor color, int index) {
  int start = int(color) * 13;
  if (index == kLapEnd) return (start + kLap - 1) % kLap;
  return index < kColumn ? (start + index) % kLap : kLap + int(color) * kOwnCells + index - kColumn;
}

// Starts, and eight cells after each: nobody is killed there, nor in a column or at home.
constexpr bool IsSafe(int cell) {
  return cell >= kLap || cell % 13 == 0 || cell % 13 == 8;
}

// Where a cell lies on the grid of 15 by 15, from the upper left corner. Homes lie around the middle.
std::pair<float, float> PlaceOf(int cell);
// Where a token waits in its base.
std::pair<float, float> BaseOf(EColor color, int token);

}  // namespace Track
