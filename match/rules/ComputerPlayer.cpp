#include "match/rules/ComputerPlayer.h"

#include <algorithm>

using namespace Track;

namespace {

constexpr int kBehind = 8;  // how far back danger is looked for

// How many steps one cell of the lap lies ahead of another.
int Ahead(int from, int to) {
  return (to - from + kLap) % kLap;
}

}  // namespace

int AICalculator::CalculatePoints(const Position& p, Move move, EAIMode strength, Random& random) const {
  bool easy = strength == EAIMode::EASY;
  auto notices = [&] { return !easy || random.Below(2) == 1; };
  int mover = p.turn;
  const Seat& seat = p.InTurn();
  int from = seat.tokens[size_t(move.token)], to = p.Destination(mover, move.token, move.value);
  int landing = CellOf(seat.color, to);
  if (from == kBase) return move.value == 6 && notices() ? points.Spawn : 0;

  int here = CellOf(seat.color, from), score = 0;
  bool onLap = here < kLap, exposed = onLap && !IsSafe(here) && !p.IsDoubled(here);
  bool landsOpen = landing < kLap && !IsSafe(landing) && !p.IsDoubled(landing);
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
  int most = -1000;
  for (Move move : moves)
    if (int worth = CalculatePoints(p, move, strength, random); worth > most) most = worth, best = move;
  return best;
}
