/*
 * Computes grid coordinates for cells and for waiting tokens, from one quarter and four corners.
 */
#include "match/rules/Track.h"

std::pair<float, float> Track::PlaceOf(int cell) {
  // Red's quarter; the others are the same, turned with the clock.
  static constexpr int lap[13][2] = {{1, 6}, {2, 6}, {3, 6}, {4, 6}, {5, 6}, {6, 5}, {6, 4},
                                     {6, 3}, {6, 2}, {6, 1}, {6, 0}, {7, 0}, {8, 0}};
  int quarter = cell < kLap ? cell / 13 : (cell - kLap) / kOwnCells,
      own = cell < kLap ? -1 : (cell - kLap) % kOwnCells;
  // Own cells 0 to 4 take x from 1 to 5 in the middle row; 5 is home.
  float x = own < 0 ? float(lap[cell % 13][0]) : own < 5 ? float(own + 1) : 6.1f;
  float y = own < 0 ? float(lap[cell % 13][1]) : 7;
  // Red's start (1, 6) becomes (8, 1) after one turn, green's start.
  for (; quarter > 0; --quarter) {
    float turned = 14 - y;
    y = x;
    x = turned;
  }
  return {x, y};
}

std::pair<float, float> Track::BaseOf(EColor color, int token) {
  constexpr float corners[4][2] = {{0, 0}, {9, 0}, {9, 9}, {0, 9}};
  return {corners[int(color)][0] + 2.5f + (token % 2 ? 0.98f : -0.98f),
          corners[int(color)][1] + 2.5f + (token / 2 ? 0.98f : -0.98f)};
}
