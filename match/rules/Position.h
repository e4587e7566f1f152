#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "match/rules/GameTypes.h"
#include "match/rules/Track.h"

// The only rules of Ludo. The match shows them, the computer thinks with them, the server judges by them.

// A short list that is stored in place.
template <class T, int N>
struct ShortList {
  std::array<T, N> items{};
  int count = 0;
  void Add(const T& item) {
    if (count < N) items[size_t(count++)] = item;
  }
  void RemoveAt(int i) {
    for (--count; i < count; ++i) items[size_t(i)] = items[size_t(i) + 1];
  }
  const T* begin() const { return items.data(); }
  const T* end() const { return items.data() + count; }
  const T& operator[](int i) const { return items[size_t(i)]; }
  T& operator[](int i) { return items[size_t(i)]; }
  bool IsEmpty() const { return count == 0; }
  bool operator==(const ShortList& o) const {
    if (count != o.count) return false;
    for (int i = 0; i < count; ++i)
      if (!(items[size_t(i)] == o.items[size_t(i)])) return false;
    return true;
  }
};

struct Seat {
  EColor color = EColor::RED;
  EPlayerState status = EPlayerState::PLAYING;
  std::array<int8_t, Track::kTokens> tokens{-1, -1, -1, -1};
  uint8_t kills = 0, died = 0, bricks = 0;
  int8_t place = -1;  // 0 for the first
  int8_t leftAs = 0;  // 1 for who left first
  bool operator==(const Seat&) const = default;
};

struct TokenRef {
  int8_t seat = 0, token = 0;
  bool operator==(const TokenRef&) const = default;
};

struct Move {
  int8_t token = 0, value = 0;
  bool operator==(const Move&) const = default;
};

// What comes after a roll or a move.
enum class Next {
  Roll,    // the same seat rolls, again
  Choose,  // it plays one of its legal moves
  Pass,    // it can't play anything: the turn passes
  Void,    // a third six: its values are lost and the turn passes
  Over,
};

struct Position {
  EModeType mode = EModeType::CLASSIC;
  int8_t seatCount = 2, turn = 0, finished = 0, left = 0;
  std::array<Seat, 4> seats;
  ShortList<int8_t, 10> held;  // values rolled and not yet played, the oldest first
  uint64_t bricks = 0;         // a bit for each cell of the lap that holds one

  // Two seats sit opposite each other.
  static Position Start(int seats, EModeType mode);

  Seat& InTurn() { return seats[size_t(turn)]; }
  const Seat& InTurn() const { return seats[size_t(turn)]; }
  // Quick rules: the way home opens with the first kill.
  bool IsHomeLocked(int seat) const { return mode == EModeType::QUICK && seats[size_t(seat)].kills == 0; }
  // Where a token of the seat comes to by that value; -2 when it can't move so.
  int Destination(int seat, int token, int value) const;
  ShortList<Move, 40> LegalMoves() const;
  // How many tokens of a seat stand on a cell of the lap.
  int CountOn(int cell, int seat) const;
  // Held by two tokens of one colour.
  bool IsDoubled(int cell) const;
  // Bricks of the quick rules lie on the lap; whoever lands there first has them. Set-ups and messages count
  // their cells from the first seat's start, since its colour may differ from device to device.
  std::vector<int> BrickCells() const;
  void LayBricks(const std::vector<int>& cells);
  // Fewer than two still play.
  bool IsOver() const;

  bool operator==(const Position&) const = default;
};

// What a move did, in the order in which it is shown.
struct Played {
  TokenRef moved;
  int8_t from = 0, to = 0, value = 0;
  // The move broke a double: these tokens, left behind, were killed by as many of the seat `brokenBy`.
  ShortList<TokenRef, 4> broken;
  int8_t brokenBy = -1;
  ShortList<TokenRef, 12> killed;  // on landing
  bool home = false, brick = false, won = false;
  Next next = Next::Pass;
};

// The seat in turn rolls that value.
Next Roll(Position& position, int value);
// It takes its last roll back for another value.
Next RollAgainInstead(Position& position, int value);
// It plays a legal move.
Played Play(Position& position, Move move);
// The next seat that still plays has the turn, with nothing rolled.
void PassTurn(Position& position);
// A seat leaves. When only one remains, that one wins.
void Leave(Position& position, int seat);
