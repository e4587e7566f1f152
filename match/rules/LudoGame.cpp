/*
 * Runs a match as a list of inputs on top of the rules in Position. Do takes an input only when
 * next allows it, lets the rules change the position, and stores what they expect afterwards.
 * Refused inputs return before anything is drawn or recorded, so the same seed, starting places
 * and inputs lead to the same match.
 */
#include "match/rules/LudoGame.h"

#include <algorithm>

LudoGame::LudoGame(uint64_t seed, int seats, EModeType mode)
    : position(Position::Start(seats, mode)), random(seed), promises(~seed) {
  Promise();
  if (mode != EModeType::QUICK) return;
  // A brick in each quarter of the lap, where tokens can be killed for it.
  constexpr int kQuarter = Track::kLap / 4;
  std::vector<int> cells;
  // Cells count from the first seat's start. Each quarter redraws until it misses offsets 0 and 8,
  // which changes how far random has advanced before the first roll.
  for (int first = 0; first < Track::kLap; first += kQuarter) {
    int cell;
    do cell = first + random.Below(kQuarter);
    while (Track::IsSafe(cell));
    cells.push_back(cell);
  }
  position.LayBricks(cells);
}

void LudoGame::StartFrom(int seat, const std::array<int, Track::kTokens>& places) {
  // Works on a copy, so four tokens at home leave the seat untouched. A -1 is skipped too: a quick
  // seat's first token stays on 0.
  auto tokens = position.seats[size_t(seat)].tokens;
  for (size_t i = 0; i < tokens.size(); ++i)
    if (places[i] >= 0 && places[i] <= Track::kHome) tokens[i] = int8_t(places[i]);
  if (std::ranges::count(tokens, Track::kHome) < Track::kTokens) position.seats[size_t(seat)].tokens = tokens;
}

void LudoGame::Promise() {
  powerUp = -1;
  for (size_t i = 0; i < promised.size(); ++i) promised[i] = kPowerUps[i][size_t(promises.Below(3))];
}

bool LudoGame::Do(Input input) {
  if (next == Next::Over || input.seat < 0 || input.seat >= position.seatCount) return false;
  bool inTurn = input.seat == position.turn;
  switch (input.kind) {
    case Input::Roll:
      if (!inTurn || next != Next::Roll) return false;
      rolled = powerUp < 0 ? random.Die() : promised[size_t(powerUp)];
      // Promise() below clears powerUp, but an undo still needs it.
      lastPowerUp = powerUp;
      next = ::Roll(position, rolled);
      Promise();
      break;
    case Input::PowerUp:
      if (!inTurn || next != Next::Roll || powerUp >= 0) return false;
      if (input.value < 0 || size_t(input.value) >= kPowerUps.size()) return false;
      powerUp = input.value;
      break;
    case Input::Undo:
      // Works in Void as well: the third six is replaced before its values are lost.
      if (!inTurn || position.held.IsEmpty() || powerUp >= 0) return false;
      // The power-up stays with the roll that it was paid for.
      rolled = lastPowerUp < 0 ? random.Die() : kPowerUps[size_t(lastPowerUp)][size_t(random.Below(3))];
      next = RollAgainInstead(position, rolled);
      Promise();
      break;
    case Input::Move: {
      auto moves = position.LegalMoves();
      ::Move move{input.token, input.value};
      if (!inTurn || next != Next::Choose || std::find(moves.begin(), moves.end(), move) == moves.end())
        return false;
      played = Play(position, move);
      next = played.next;
      break;
    }
    case Input::Pass:
      // Not tied to the seat in turn, which may just have left.
      if (next != Next::Pass && next != Next::Void) return false;
      PassTurn(position);
      next = Next::Roll;
      Promise();
      break;
    case Input::Leave:
      if (position.seats[size_t(input.seat)].status != EPlayerState::PLAYING) return false;
      ::Leave(position, input.seat);
      if (position.IsOver())
        next = Next::Over;
      else if (inTurn)
        next = Next::Pass;
      break;
  }
  inputs.push_back(input);
  return true;
}
