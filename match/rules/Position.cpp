/*
 * Applies the rules to a Position that its caller owns. Roll adds a value to held; Play takes one
 * out, moves the token, settles kills and bricks, and ends the match if it is won. Both hand back
 * a Next, worked out from the position as they leave it, which the caller must follow: neither
 * checks whose turn it is or whether a move is legal. PassTurn is a separate call, also after a
 * third six.
 */
#include "match/rules/Position.h"

#include <algorithm>

using namespace Track;

Position Position::Start(int seats, EModeType mode) {
  Position p;
  p.mode = mode;
  p.seatCount = int8_t(seats);
  for (int i = 0; i < seats; ++i) {
    p.seats[size_t(i)].color = EColor(SeatPlace(i, seats));
    if (mode == EModeType::QUICK) p.seats[size_t(i)].tokens[0] = 0;  // one is on its way already
  }
  return p;
}

int Position::Destination(int seat, int token, int value) const {
  constexpr int kNowhere = -2;
  int from = seats[size_t(seat)].tokens[size_t(token)];
  if (from == kBase) return value == 6 ? 0 : kNowhere;
  if (from == kHome) return kNowhere;
  // A locked seat goes round: 49 + 2 gives 51, kept as kLapEnd because 51 is the column's first
  // index; 49 + 4 gives 1. From kLapEnd a token goes on round even once the way home is open.
  if (from == kLapEnd || (from < kColumn && IsHomeLocked(seat))) {
    int to = ((from == kLapEnd ? kLap - 1 : from) + value) % kLap;
    return to == kLap - 1 ? kLapEnd : to;
  }
  // Home needs the exact value: from 53 a 3 arrives, a 4 can't be played.
  return from + value <= kHome ? from + value : kNowhere;
}

ShortList<Move, 40> Position::LegalMoves() const {
  ShortList<Move, 40> moves;
  // Four tokens by ten held values is 40, so moves can't overflow.
  for (int token = 0; token < kTokens; ++token)
    for (int i = 0; i < held.count; ++i) {
      // Several equal values are one choice.
      if (std::find(held.begin(), held.begin() + i, held[i]) != held.begin() + i) continue;
      if (Destination(turn, token, held[i]) >= 0) moves.Add({int8_t(token), held[i]});
    }
  return moves;
}

int Position::CountOn(int cell, int seat) const {
  auto& s = seats[size_t(seat)];
  if (s.status != EPlayerState::PLAYING) return 0;
  int count = 0;
  // Tokens in the base must be left out: CellOf would put green's -1 on cell 12.
  for (int index : s.tokens) count += index >= 0 && CellOf(s.color, index) == cell;
  return count;
}

bool Position::IsDoubled(int cell) const {
  if (IsSafe(cell)) return false;
  for (int seat = 0; seat < seatCount; ++seat)
    if (CountOn(cell, seat) > 1) return true;
  return false;
}

std::vector<int> Position::BrickCells() const {
  std::vector<int> cells;
  int start = CellOf(seats[0].color, 0);
  // With green first, start is 13 and bit 15 comes out as cell 2.
  for (int i = 0; i < kLap; ++i)
    if (bricks >> (start + i) % kLap & 1) cells.push_back(i);
  return cells;
}

void Position::LayBricks(const std::vector<int>& cells) {
  bricks = 0;
  if (mode != EModeType::QUICK) return;
  int start = CellOf(seats[0].color, 0);
  for (int cell : cells)
    if (cell >= 0 && cell < kLap) bricks |= uint64_t(1) << (start + cell) % kLap;
}

bool Position::IsOver() const {
  int playing = 0;
  for (int i = 0; i < seatCount; ++i) playing += seats[size_t(i)].status == EPlayerState::PLAYING;
  return playing < 2;
}

namespace {

Next AfterRolling(const Position& p) {
  // Sixes held over from before an extra roll count too.
  if (p.held[p.held.count - 1] == 6)
    return std::count(p.held.begin(), p.held.end(), 6) >= 3 ? Next::Void : Next::Roll;
  return p.LegalMoves().IsEmpty() ? Next::Pass : Next::Choose;
}

// Sends all tokens of a seat on that cell back to their base.
template <class List>
void Kill(Position& p, int cell, int victim, int killer, List& killed) {
  Seat& seat = p.seats[size_t(victim)];
  for (int token = 0; token < kTokens; ++token) {
    int8_t& index = seat.tokens[size_t(token)];
    if (index < 0 || CellOf(seat.color, index) != cell) continue;
    index = kBase;
    ++seat.died;
    // In quick rules this also opens the killer's way home, even if it isn't in turn.
    ++p.seats[size_t(killer)].kills;
    killed.Add({int8_t(victim), int8_t(token)});
  }
}

void Finish(Position& p, int seat, EPlayerState status) {
  p.seats[size_t(seat)].status = status;
  p.seats[size_t(seat)].place = p.finished++;
}

// Those who are still playing have lost, in the order of the seats.
void EndMatch(Position& p) {
  for (int i = 0; i < p.seatCount; ++i)
    if (p.seats[size_t(i)].status == EPlayerState::PLAYING) Finish(p, i, EPlayerState::LOST);
  // Who left comes last, the first to leave behind all others.
  int last = p.seatCount - 1;
  // With four seats, the first to leave gets place 3, the second 2. leftAs starts at 1, so order 0
  // matches nobody.
  for (int order = 0; order <= p.left; ++order)
    for (int i = 0; i < p.seatCount; ++i)
      if (Seat& seat = p.seats[size_t(i)]; seat.status == EPlayerState::LEFT && seat.leftAs == order)
        seat.place = int8_t(last--);
}

// A double that breaks up is no protection against as many of another colour.
void BreakDouble(Position& p, int cell, Played& played) {
  if (IsSafe(cell)) return;
  int mover = p.turn, left = p.CountOn(cell, mover);
  // Otherwise 0 would equal the count of each seat that isn't there.
  if (left == 0) return;
  for (int other = 0; other < p.seatCount; ++other)
    if (other != mover && p.CountOn(cell, other) == left) played.brokenBy = int8_t(other);
  if (played.brokenBy >= 0) Kill(p, cell, mover, played.brokenBy, played.broken);
}

// As many as there are of another colour, or more, drive it off.
void DriveOff(Position& p, int cell, Played& played) {
  if (IsSafe(cell)) return;
  int mover = p.turn, own = p.CountOn(cell, mover);
  // A single token landing on a pair leaves it there; when a second joins, 2 against 2 drives both
  // off.
  for (int other = 0; other < p.seatCount; ++other)
    if (other != mover && p.CountOn(cell, other) > 0 && p.CountOn(cell, other) <= own)
      Kill(p, cell, other, mover, played.killed);
}

bool TakeBrick(Position& p, int cell) {
  // Column and home ids reach 75, too far to shift 64 bits.
  if (cell >= kLap || !(p.bricks >> cell & 1)) return false;
  p.bricks &= ~(uint64_t(1) << cell);
  ++p.InTurn().bricks;
  return true;
}

Next AfterPlaying(Position& p, const Played& played) {
  if (played.won) {
    Finish(p, p.turn, EPlayerState::WON);
    if (p.mode != EModeType::QUICK && !p.IsOver()) return Next::Pass;
    EndMatch(p);
    return Next::Over;
  }
  // Values still held stay for after the extra roll. Tokens in broken earn none.
  if (!played.killed.IsEmpty() || played.home) return Next::Roll;
  return p.LegalMoves().IsEmpty() ? Next::Pass : Next::Choose;
}

}  // namespace

Next Roll(Position& p, int value) {
  p.held.Add(int8_t(value));
  return AfterRolling(p);
}

Next RollAgainInstead(Position& p, int value) {
  // Held 6, 6, 6 with a 3 instead becomes 6, 6, 3, so Void gives way to Choose or Pass.
  if (!p.held.IsEmpty()) --p.held.count;
  return Roll(p, value);
}

Played Play(Position& p, Move move) {
  Played played;
  Seat& seat = p.InTurn();
  played.moved = {p.turn, move.token};
  played.value = move.value;
  played.from = seat.tokens[size_t(move.token)];
  played.to = int8_t(p.Destination(p.turn, move.token, move.value));
  // Must go before AfterPlaying, which looks for moves among what is left.
  p.held.RemoveAt(int(std::find(p.held.begin(), p.held.end(), move.value) - p.held.begin()));

  seat.tokens[size_t(move.token)] = kBase;  // on its way it stands on no cell
  if (played.from >= 0) BreakDouble(p, CellOf(seat.color, played.from), played);
  seat.tokens[size_t(move.token)] = played.to;
  int cell = CellOf(seat.color, played.to);
  DriveOff(p, cell, played);
  played.brick = TakeBrick(p, cell);

  bool allHome = std::all_of(seat.tokens.begin(), seat.tokens.end(), [](int t) { return t == kHome; });
  played.home = played.to == kHome;
  played.won = played.home && (allHome || p.mode == EModeType::QUICK);
  played.next = AfterPlaying(p, played);
  return played;
}

void PassTurn(Position& p) {
  p.held = {};
  // At most one round, so it ends even when nobody plays.
  for (int i = 0; i < p.seatCount; ++i) {
    p.turn = int8_t((p.turn + 1) % p.seatCount);
    if (p.InTurn().status == EPlayerState::PLAYING) return;
  }
}

void Leave(Position& p, int seat) {
  Seat& leaving = p.seats[size_t(seat)];
  if (leaving.status != EPlayerState::PLAYING) return;
  leaving.status = EPlayerState::LEFT;
  leaving.leftAs = ++p.left;
  leaving.tokens.fill(kBase);
  if (!p.IsOver()) return;
  // Takes the next free place: with one winner already, that is 1. EndMatch then only has to place
  // those who left.
  for (int i = 0; i < p.seatCount; ++i)
    if (p.seats[size_t(i)].status == EPlayerState::PLAYING) Finish(p, i, EPlayerState::WON);
  EndMatch(p);
}
