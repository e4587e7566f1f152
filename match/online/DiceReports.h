#pragma once

#include "match/rules/Position.h"

struct UndoResData;

// What the analytics learn of the dice of an online match: how long the first six took, three sixes in a row,
// and rolls taken back.
class DiceReports {
 public:
  void Tapped();
  // The local player has rolled and now holds these.
  void Rolled(int value, const Position& position);
  void TookBack(int gems, const UndoResData& answer, const Position& position);
  // The match is over for the player: "exit", or how it ended.
  void Ended(const Position& position, const std::string& how) const;

 private:
  int taps = 0;         // until the first six
  int sixesInARow = 0;  // when the local player rolled last
  int sixes = 0, undos = 0;
  bool firstSixCame = false;
};
