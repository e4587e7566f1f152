#include "match/rules/LudoGame.h"

#include <algorithm>

bool LudoGame::Do(Input input) {
  if (next == Next::Over || input.seat < 0 || input.seat >= position.seatCount) return false;
  bool inTurn = input.seat == position.turn;
  switch (input.kind) {
    case Input::Roll:
      if (!inTurn || next != Next::Roll) return false;
      rolled = random.Die();
      next = ::Roll(position, rolled);
      break;
    case Input::Undo:
      if (!inTurn || position.held.IsEmpty()) return false;
      rolled = random.Die();
      next = RollAgainInstead(position, rolled);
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
      if (next != Next::Pass && next != Next::Void) return false;
      PassTurn(position);
      next = Next::Roll;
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
