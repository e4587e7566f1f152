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

}  // namespace

int AICalculator::CalculatePoints(const Position& p, Move move, EAIMode strength, Random& random) const {
  return CalculatePoints(p, move, strength, random, DoubledCells(p));
}

int AICalculator::CalculatePoints(const Position& p, Move move, EAIMode strength, Random& random,
                                  uint64_t doubled) const {
  auto isDoubled = [&](int cell) { return doubled >> cell & 1; };
  bool easy = strength == EAIMode::EASY;
  auto notices = [&] { return !easy || random.Below(2) == 1; };
  int mover = p.turn;
  const Seat& seat = p.InTurn();
  int from = seat.tokens[size_t(move.token)], to = p.Destination(mover, move.token, move.value);
  int landing = CellOf(seat.color, to);
  if (from == kBase) return move.value == 6 && notices() ? points.Spawn : 0;

  int here = CellOf(seat.color, from), score = 0;
  bool onLap = here < kLap, exposed = onLap && !IsSafe(here) && !isDoubled(here);
  bool landsOpen = landing < kLap && !IsSafe(landing) && !isDoubled(landing);
  if (to == kHome) score += points.Home;

  int passed = 0;
  for (int other = 0; other < p.seatCount; ++other) {
    const Seat& opponent = p.seats[size_t(other)];
    if (other == mover || opponent.status != EPlayerState::PLAYING) continue;
    bool threatens = false, kills = false, follows = false;
    for (int index : opponent.tokens) {
      if (index < 0 || index == kHome) continue;
      int cell = CellOf(opponent.color, index);
      if (cell >= kLap || !onLap) continue;
      int ahead = Ahead(here, cell);
      threatens |= exposed && ahead >= kLap - kBehind;
      kills |= landsOpen && cell == landing;
      follows |=
          exposed && landing < kLap && index < kHome - 6 && ahead >= 8 && ahead <= 10 && ahead > move.value;
      passed += ahead >= 1 && ahead <= move.value;
    }
    if (threatens) score += points.Escape;
    if (kills && notices()) score += points.Kill;
    if (follows) score += points.Follow;
  }
  if (passed > 0 && landsOpen && p.CountOn(landing, mover) > 0) score += points.Doubling;
  if (!landsOpen) score += points.Secure;
  if (!easy) score += passed * points.Avoid;
  if (score != 0) return score;

  if (!easy) return landsOpen || from >= 1 ? points.Move : 0;
  int foremost = *std::max_element(seat.tokens.begin(), seat.tokens.end());
  bool first =
      from == foremost &&
      std::find(seat.tokens.begin(), seat.tokens.end(), foremost) - seat.tokens.begin() == move.token;
  return first ? points.Move : 0;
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
