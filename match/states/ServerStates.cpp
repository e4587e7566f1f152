/*
 * Carries a chosen move between board and server: one state sends board.chosen, the other fills it
 * from what was received.
 */
#include "match/states/ServerStates.h"

#include "match/MatchPayloads.h"
#include "match/online/MatchRequests.h"

void UserActionState::Enter(const std::any&) {
  Table().HolderInTurn().ResetTimer();
  Board& board = TheBoard();
  Tokens().Holder({int8_t(board.CurrTurn()), board.chosen.token}).Trip();
  MatchRequests::Instance()->UserAction(board.chosen);
}

void UserActionReceivedState::Enter(const std::any& data) {
  // This form of any_cast throws if the data holds anything but an OnUserAction.
  auto action = std::any_cast<OnUserAction>(data);
  Board& board = TheBoard();
  Table().HolderInTurn().ResetTimer();
  board.position.turn = int8_t(action.u1);
  board.chosen = {int8_t(action.t), int8_t(action.dv)};
  board.nextTurn = action.u2;
}
