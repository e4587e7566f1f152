/*
 * Builds the graph of a match: one object for each state in use, and the events that lead from one
 * to another. An ordinary turn runs from dice input through the roll to the search for moves, then
 * through the choice of a token to its move and arrival, and from there to another search, another
 * roll or the next seat. Online, side ways wait for the server, and three events work without a
 * row in the table. Initialize has to run before anything is started, fired or restarted.
 */
#include "match/LudoStateMachine.h"

#include "engine/template/Templates.h"
#include "match/TheMatch.h"
#include "match/states/ClosingStates.h"
#include "match/states/FtueStates.h"
#include "match/states/MoveStates.h"
#include "match/states/OpeningStates.h"
#include "match/states/RollStates.h"
#include "match/states/ServerStates.h"

COMPONENT(LudoStateMachine);

namespace {

using S = LudoStateType;
using E = LudoEvent;

// One row: while the machine is in `from`, `event` takes it to `to`.
struct Way {
  LudoStateType from;
  LudoEvent event;
  LudoStateType to;
};

// Each pair of state and event stands here once, so an event has one target per state; keep it so.
// A plain offline move goes OnClickDice, OnDiceRolled, FindValidTokenMovesAfterRoll,
// OnFoundValidTokenMoves, OnClickToken, OnTokenReached. Its turn ends by StillExistValidTokenMoves
// and NotFoundAnyValidTokenMove, for TokenReachedState has no direct way to TurnSwitchState.
// OnRolled6 goes back to the dice before a token moves, so a turn can gather several values.
constexpr Way kWays[] = {
    {S::LoadState, E::SetPlayerData, S::SetPlayerDataState},
    {S::SetPlayerDataState, E::StartGame, S::StartGameState},
    {S::SetPlayerDataState, E::OnResumeGame, S::DiceInputState},
    {S::SetPlayerDataState, E::FindValidTokenMovesOnLoadGame, S::TokenValidMoveState},
    {S::StartGameState, E::OnStartedGame, S::DiceInputState},

    {S::DiceInputState, E::OnClickDice, S::DiceRollState},
    {S::DiceInputState, E::RollDiceFromServer, S::DiceRollState},
    {S::DiceInputState, E::OnClickUndo, S::DiceRollState},
    {S::DiceInputState, E::OnCurTurnPlayerLeft, S::PlayerLeftState},
    {S::DiceRollState, E::OnDiceRolled, S::DiceRollFinishState},
    {S::DiceRollFinishState, E::FindValidTokenMovesAfterRoll, S::TokenValidMoveState},
    {S::DiceRollFinishState, E::OnRolled6, S::DiceInputState},
    {S::DiceRollFinishState, E::OnRolled3Consecutive6InOffline, S::TurnSwitchState},
    {S::DiceRollFinishState, E::OnRolled3Consecutive6InOnline, S::DicePunishmentState},
    {S::DiceRollFinishState, E::OnClickUndo, S::DiceRollState},
    {S::DicePunishmentState, E::OnClickUndo, S::DiceRollState},
    {S::DicePunishmentState, E::SwitchTurnFromServer, S::TurnSwitchState},

    {S::TokenValidMoveState, E::OnFoundValidTokenMoves, S::TokenInputState},
    {S::TokenValidMoveState, E::RunAutoMove, S::TokenAutoMoveState},
    {S::TokenValidMoveState, E::NotFoundAnyValidTokenMove, S::TurnSwitchState},
    {S::TokenValidMoveState, E::SwitchTurnFromServer, S::TurnSwitchState},
    {S::TokenValidMoveState, E::OnClickUndo, S::DiceRollState},
    {S::TokenInputState, E::OnClickToken, S::TokenMoveState},
    {S::TokenInputState, E::UserActionOnClickToken, S::UserActionState},
    {S::TokenInputState, E::UserActionResponseFromServer, S::UserActionReceivedState},
    {S::TokenInputState, E::RunAutoMove, S::TokenAutoMoveState},
    {S::TokenInputState, E::OnOpenAccumulationPopUp, S::TokenDiceAccumulationInputState},
    {S::TokenInputState, E::OnClickUndo, S::DiceRollState},
    {S::TokenInputState, E::OnCurTurnPlayerLeft, S::PlayerLeftState},
    {S::TokenDiceAccumulationInputState, E::OnClickAccumulationValue, S::TokenMoveState},
    {S::TokenDiceAccumulationInputState, E::UserActionOnClickAccumulationValue, S::UserActionState},
    {S::TokenDiceAccumulationInputState, E::OnHideAccumulationPopUp, S::TokenValidMoveState},
    {S::UserActionState, E::UserActionResponseFromServer, S::TokenMoveState},
    {S::TokenAutoMoveState, E::MoveTokenFromAutoMove, S::TokenMoveState},
    {S::TokenAutoMoveState, E::UserActionOnAutoMove, S::UserActionState},

    {S::TokenMoveState, E::OnTokenReached, S::TokenReachedState},
    {S::TokenReachedState, E::StillExistValidTokenMoves, S::TokenValidMoveState},
    {S::TokenReachedState, E::KillToken, S::TokenDieState},
    {S::TokenReachedState, E::OnTokenReachedHome, S::CheckGameOverState},
    {S::TokenDieState, E::ReRollRewardOnKilledToken, S::DiceInputState},

    {S::TurnSwitchState, E::OnSwitchedTurn, S::DiceInputState},
    {S::PlayerLeftState, E::SwitchTurnFromServer, S::TurnSwitchState},
    {S::CheckGameOverState, E::FindValidTokenMovesAfterWin, S::TokenValidMoveState},
    {S::CheckGameOverState, E::ReRollRewardOnReachedHome, S::DiceInputState},
    {S::CheckGameOverState, E::SwitchTurnFromServer, S::TurnSwitchState},
    {S::CheckGameOverState, E::GameOver, S::GameOverState},
    {S::GameOverState, E::ShowResult, S::ShowResultState},

    {S::GameSyncState, E::NeedToRollDiceAfterSync, S::DiceInputState},
    {S::GameSyncState, E::NeedToTakeUserActionAfterSync, S::TokenValidMoveState},
    {S::GameSyncState, E::RollDiceFromServer, S::DiceRollState},
    {S::GameSyncState, E::SwitchTurnFromServer, S::TurnSwitchState},
    {S::GameSyncState, E::UserActionResponseFromServer, S::UserActionReceivedState},
};

// The usual state, or the one that stands in its place in the practice match.
template <class Usual, class Practice>
std::shared_ptr<State> Either() {
  // Asked while Initialize runs, so the mode must be set before; a later change doesn't swap the
  // states. Both kinds stand under the same type, and so the table serves the practice match
  // unchanged.
  if (TheMatch().ISFtueMode) return std::make_shared<Practice>();
  return std::make_shared<Usual>();
}

}  // namespace

void LudoStateMachine::Initialize() {
  CounterBasedStateMachine::Initialize();
  // A second call starts from an empty map and builds new state objects.
  states.clear();
  auto add = [&]<class T>(LudoStateType type, std::shared_ptr<T> state) {
    // The base machine and the map share one object, under the name that LudoStateMachine::Is
    // compares with.
    AddState(NameOf(type), states[type] = state);
  };
  // The match begins in the first.
  add(S::LoadState, std::make_shared<LoadState>());
  add(S::SetPlayerDataState, std::make_shared<SetPlayerDataState>());
  add(S::StartGameState, std::make_shared<StartGameState>());
  add(S::DiceInputState, Either<DiceInputState, FtueDiceInputState>());
  add(S::DiceRollState, Either<DiceRollState, FtueDiceRollState>());
  add(S::DiceRollFinishState, std::make_shared<DiceRollFinishState>());
  add(S::TokenValidMoveState, std::make_shared<TokenValidMoveState>());
  add(S::TokenInputState, Either<TokenInputState, FtueTokenInputState>());
  add(S::TokenDiceAccumulationInputState,
      Either<TokenDiceAccumulationInputState, FtueTokenDiceAccuInputState>());
  add(S::UserActionState, std::make_shared<UserActionState>());
  add(S::UserActionReceivedState, std::make_shared<UserActionReceivedState>());
  add(S::TokenAutoMoveState, std::make_shared<TokenAutoMoveState>());
  add(S::TokenMoveState, std::make_shared<TokenMoveState>());
  add(S::TokenReachedState, std::make_shared<TokenReachedState>());
  add(S::TokenDieState, std::make_shared<TokenDieState>());
  add(S::TurnSwitchState, Either<SwitchTurnState, FtueSwitchTurnState>());
  add(S::CheckGameOverState, std::make_shared<CheckGameOverState>());
  add(S::GameOverState, std::make_shared<GameOverState>());
  add(S::ShowResultState, std::make_shared<ShowResultState>());
  // These only wait for what the server or the player does next.
  for (auto type : {S::DicePunishmentState, S::StartWatchGameState, S::GameExitState, S::PlayerLeftState,
                    S::GameSyncState})
    add(type, std::make_shared<State>());

  // All states must have been added by now: operator[] would put an empty pointer in the map for a
  // missing type, and dereferencing it is undefined. A new type in kWays therefore needs an `add`
  // above.
  for (auto& way : kWays) AddTransition(*states[way.from], *states[way.to], NameOf(way.event));
  // Needs no event: a move that the server reports for a seat passes through
  // UserActionReceivedState and goes on to be played.
  AddAutoTransition(*states[S::UserActionReceivedState], *states[S::TokenMoveState]);
  // These three name no state to come from, so the server's result, leaving and a sync need no row
  // for each state they may interrupt.
  AddMasterTransition(*states[S::GameOverState], NameOf(E::GameOverFromServer));
  AddMasterTransition(*states[S::GameExitState], NameOf(E::ExitGame));
  AddMasterTransition(*states[S::GameSyncState], NameOf(E::GameSync));
  // It is reached only from GameOverState by ShowResult, also when the server has ended the match.
  SetEndState(*states[S::ShowResultState]);
}

void LudoStateMachine::RestartStateMachine(State* start) {
  // StartWatchGameState has no row in kWays, so only a sync, the server's result or leaving ends
  // the wait there.
  CounterBasedStateMachine::RestartStateMachine(start ? start : &StateOf(S::StartWatchGameState));
}
