#pragma once

#include "base/Random.h"
#include "match/rules/Position.h"

// What a move is worth to the computer, by what it brings.
struct AIPoints {
  int Kill = 50, Move = 15, Follow = 20, Home = 10, Secure = 4, Spawn = 1, Avoid = -5, Doubling = -5,
      Escape = -5;
};

// Online it also plays for people who are away: it takes every token home that can go there.
constexpr AIPoints kOnlinePoints{.Home = 200};

// How the computer plays: it weighs every legal move of the seat in turn and takes the best, the first among
// equals. EASY overlooks half of its chances; MEDIUM and HARD play alike.
class AICalculator {
 public:
  AIPoints points;
  int CalculatePoints(const Position& position, Move move, EAIMode strength, Random& random,
                      uint64_t doubled) const;
  Move Choose(const Position& position, EAIMode strength, Random& random) const;
};
