/*
 * Lets a tester change a running match by hand: replace the newest of the held rolls, make tokens
 * touchable and walk one of them by a typed number of steps. The panel shows itself only if cheats
 * are active and the match is offline, and TakesTap refuses taps while it is hidden. Changes go
 * straight into the board's position, from which the legal moves are taken too, and the dice and
 * tokens on the screen are then brought into line with it.
 */
#include "match/board/TesterPanel.h"

#include <algorithm>

#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "net/CBestHttpNetworkManager.h"

COMPONENT(TesterPanel);

void TesterPanel::OnInstance() {
  Object().SetShown(CBestHttpNetworkManager::Instance()->activeCheat() && TheMatch().IsOffline());
  DiceBtn->onClick += Handler(this, &TesterPanel::ChangeDice);
  tokenActivate->onChange += Handler(this, &TesterPanel::TokenActivate);
}

void TesterPanel::OnFrame() {
  Board& board = TheBoard();
  // Without players there is no seat in turn whose dice could be shown.
  if (board.player.empty()) return;
  const DiceFSM& dice = board.InTurn().fsm;
  StateInfo->Set(fmt::format("{}, before {}, last six {}", NameOf(dice.CurrentState()),
                             NameOf(dice.PreviousState()), dice.diceRoll6Counter));
}

void TesterPanel::ChangeDice() {
  constexpr int kMostHeld = 3;
  auto table = BoardController::Instance();
  auto& held = table->board.position.held;
  auto value = inputDiceValue->Number();
  inputDiceValue->SetValue("");
  // The field is cleared by now, so input that is refused here vanishes as well. With 6, 6, 2
  // held, typing 4 leaves 6, 6, 4.
  if (!value || *value < 1 || *value > 6 || held.IsEmpty() || held.count > kMostHeld) return;
  held[held.count - 1] = int8_t(*value);
  table->HolderInTurn().dice->ShowFace(*value);
  table->HolderInTurn().dice->ShowAccumulation(held);
}

void TesterPanel::TokenActivate(bool on) {
  auto table = BoardController::Instance();
  if (on) return table->tokens->EnableAllTouch();
  table->tokens->DisableTouch();
  // The player whose choice was waited for still has it.
  if (!LudoController::Instance()->Machine().Is(LudoStateType::TokenInputState)) return;
  // DisableTouch took the touch from the tokens, so those with a legal move must get it back, or
  // the waiting player could not choose.
  std::vector<int> movable;
  for (Move move : table->board.position.LegalMoves()) movable.push_back(move.token);
  table->tokens->EnableTouch(movable);
}

bool TesterPanel::TakesTap(TokenRef token) {
  if (!Object().IsShown() || !tokenActivate->IsOn()) return false;
  // Without a number the tap is still taken, but no token walks and the toggle stays on.
  if (auto steps = inputTokenMoveValue->Number()) {
    tokenActivate->SetOn(false);
    BoardController::Instance()->tokens->Run(TokenCheatMove(token, *steps));
  }
  return true;
}

Routine TesterPanel::TokenCheatMove(TokenRef token, int steps) {
  auto table = BoardController::Instance();
  int8_t& index = table->board.position.seats[size_t(token.seat)].tokens[size_t(token.token)];
  std::vector<int> way;
  // Out of the base there is just the step to 0, whatever was typed. On the path the walk ends at
  // kHome: with 2 fields left, a typed 5 walks 2. Zero or less leaves the way empty, and then
  // there is no last field to read.
  if (index == Track::kBase)
    way = {0};
  else
    for (int next = index + 1; next <= index + std::min(steps, Track::kHome - index); ++next)
      way.push_back(next);
  if (way.empty()) co_return;
  // Written before the walk, so the position already has the new place while the token is still on
  // its way.
  index = int8_t(way.back());
  co_await table->tokens->Walk(token, std::move(way));
}
