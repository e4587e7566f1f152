#pragma once

#include <array>
#include <vector>

#include "base/Random.h"
#include "match/rules/ComputerPlayer.h"
#include "match/rules/Position.h"

// What the dice power-ups ask of a roll: high, low, odd, even.
constexpr std::array<std::array<int, 3>, 4> kPowerUps{{{4, 5, 6}, {1, 2, 3}, {1, 3, 5}, {2, 4, 6}}};

// A whole match that can be told again from its seed and its inputs: what the server keeps of a table.
class LudoGame {
 public:
  // What a seat did. Rolls draw from the seed, so they carry no value; that of a power-up is its place in the
  // list.
  struct Input {
    enum Kind : int8_t { Roll, Move, Undo, Pass, Leave, PowerUp } kind = Roll;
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
  // What the next roll would be with each power-up. It can have only one.
  const std::array<int, kPowerUps.size()>& Promised() const { return promised; }
  int PowerUp() const { return powerUp; }  // the one that it has; -1 without
  const std::vector<Input>& Inputs() const { return inputs; }

 private:
  void Promise();

  Position position;
  Random random, promises;  // apart, so that a roll doesn't depend on what was promised
  Next next = Next::Roll;
  Played played;
  int rolled = 0;
  std::array<int, kPowerUps.size()> promised{};
  int powerUp = -1, lastPowerUp = -1;
  std::vector<Input> inputs;
};
