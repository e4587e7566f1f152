#include "match/rules/ComputerPlayer.h"

#include <algorithm>

using namespace Track;

namespace {

constexpr int kBehind = 8;  // how far back danger is looked for

// How many steps one cell of the lap lies ahead of another.
int Ahead(int from, int to) {
  return (to - from + kLap) % kLap;
}

// A bit for each cell of the lap that two tokens of one colour hold.
uint64_t DoubledCells(const Position& p) {
  uint64_t doubled = 0;
  for (int i = 0; i < p.seatCount; ++i) {
    const Seat& seat = p.seats[size_t(i)];
    if (seat.status != EPlayerState::PLAYING) continue;
    uint64_t seen = 0;
    for (int index : seat.tokens) {
      int cell = index < 0 ? kLap : CellOf(seat.color, index);
      uint64_t bit = cell < kLap ? uint64_t(1) << cell : 0;
      doubled |= seen & bit;
      seen |= bit;
    }
  }
  return doubled;
}

// A token's way from cell to cell. It is open where it can be killed.
struct Step {
  int from, to, value;
  bool leavesOpen, landsOpen;
};

// What such a step means for one opponent.
struct Encounter {
  bool threatens = false, isKilled = false, isFollowed = false;
  int passed = 0;  // tokens
};

Encounter Meet(const Seat& opponent, const Step& step) {
  Encounter met;
  if (step.from >= kLap) return met;
  for (int index : opponent.tokens) {
    int cell = index < 0 ? kLap : CellOf(opponent.color, index);
    if (cell >= kLap) continue;
    int ahead = Ahead(step.from, cell);
    met.threatens |= step.leavesOpen && ahead >= kLap - kBehind;
    met.isKilled |= step.landsOpen && cell == step.to;
    met.isFollowed |= step.leavesOpen && step.to < kLap && index < kHome - 6 && ahead >= 8 && ahead <= 10 &&
                      ahead > step.value;
    met.passed += ahead >= 1 && ahead <= step.value;
  }
  return met;
}

}  // namespace

int AICalculator::CalculatePoints(const Position& p, Move move, EAIMode strength, Random& random,
                                  uint64_t doubled) const {
  bool easy = strength == EAIMode::EASY;
  auto notices = [&] { return !easy || random.Below(2) == 1; };
  const Seat& seat = p.InTurn();
  int from = seat.tokens[size_t(move.token)], to = p.Destination(p.turn, move.token, move.value);
  if (from == kBase) return move.value == 6 && notices() ? points.Spawn : 0;

  auto isOpen = [&](int cell) { return cell < kLap && !IsSafe(cell) && !(doubled >> cell & 1); };
  int here = CellOf(seat.color, from), landing = CellOf(seat.color, to);
  const Step step{here, landing, move.value, isOpen(here), isOpen(landing)};
  int score = to == kHome ? points.Home : 0, passed = 0;
  for (int other = 0; other < p.seatCount; ++other) {
    const Seat& opponent = p.seats[size_t(other)];
    if (other == p.turn || opponent.status != EPlayerState::PLAYING) continue;
    Encounter met = Meet(opponent, step);
    if (met.threatens) score += points.Escape;
    if (met.isKilled && notices()) score += points.Kill;
    if (met.isFollowed) score += points.Follow;
    passed += met.passed;
  }
  if (passed > 0 && step.landsOpen && p.CountOn(landing, p.turn) > 0) score += points.Doubling;
  if (!step.landsOpen) score += points.Secure;
  if (!easy) score += passed * points.Avoid;
  if (score != 0) return score;

  // Nothing speaks for any move: the weak computer just walks on with its foremost token.
  if (!easy) return step.landsOpen || from >= 1 ? points.Move : 0;
  auto foremost = std::max_element(seat.tokens.begin(), seat.tokens.end());
  return foremost - seat.tokens.begin() == move.token ? points.Move : 0;
}

Move AICalculator::Choose(const Position& p, EAIMode strength, Random& random) const {
  auto moves = p.LegalMoves();
  Move best = moves[0];
  if (moves.count == 1) return best;
  uint64_t doubled = DoubledCells(p);
  int most = -1000;
  for (Move move : moves)
    if (int worth = CalculatePoints(p, move, strength, random, doubled); worth > most)
      most = worth, best = move;
  return best;
}
