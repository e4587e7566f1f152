#pragma once

#include <vector>

#include "base/Random.h"
#include "match/rules/ComputerPlayer.h"
#include "match/rules/Position.h"

// A whole match that can be told again from its seed and its inputs: what the server keeps of a table.
class LudoGame {
 public:
  // What a seat did. Rolls draw from the seed, so they carry no value.
  struct Input {
    enum Kind : int8_t { Roll, Move, Undo, Pass, Leave } kind = Roll;
    int8_t seat = 0, token = 0, value = 0;
  };

  LudoGame(uint64_t seed, int seats, EModeType mode);
  LudoGame(uint64_t seed, int seats, EModeType mode, const std::vector<Input>& inputs)
      : LudoGame(seed, seats, mode) {
    for (auto& input : inputs) Do(input);
  }

  // Before the first roll: where the seat's tokens start instead. What is no place of theirs is passed over,
  // and so is a match without anything to play.
  void StartFrom(int seat, const std::array<int, Track::kTokens>& places);
  // False, and nothing happens, when the rules don't allow it now.
  bool Do(Input input);
  Next Expects() const { return next; }
  const Position& Now() const { return position; }
  const Played& LastMove() const { return played; }
  int LastRoll() const { return rolled; }
  const std::vector<Input>& Inputs() const { return inputs; }

 private:
  Position position;
  Random random;
  Next next = Next::Roll;
  Played played;
  int rolled = 0;
  std::vector<Input> inputs;
};
