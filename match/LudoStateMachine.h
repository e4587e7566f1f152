/*
 * Names the states and events of a match and declares the machine that runs on them. The base
 * machine works with strings, so Fire and Is turn the enum values into their names, and callers
 * never handle the strings themselves. The state objects are made by Initialize, on which StateOf
 * and restarting depend. A new state needs its value, its name, its object and its ways, or it
 * can't be reached.
 */
#pragma once

#include "app/CounterBasedStateMachine.h"
#include "base/Record.h"

// The states of a match, registered under these names.
enum class LudoStateType {
  None,
  LoadState,
  SetPlayerDataState,
  StartGameState,
  DiceInputState,
  DiceRollState,
  DiceRollFinishState,
  DicePunishmentState,
  TokenValidMoveState,
  TokenInputState,
  TokenDiceAccumulationInputState,
  UserActionState,
  UserActionReceivedState,
  TokenMoveState,
  TokenAutoMoveState,
  TokenReachedState,
  TokenDieState,
  TurnSwitchState,
  ChangeTurnState,
  CheckGameOverState,
  GameOverState,
  ShowResultState,
  StartWatchGameState,
  GameExitState,
  PlayerLeftState,
  GameSyncState,
};
// NameOf takes the names from here, and they are the machine's keys, so a new value belongs in
// both lists.
ENUM_NAMES(LudoStateType, None, LoadState, SetPlayerDataState, StartGameState, DiceInputState, DiceRollState,
           DiceRollFinishState, DicePunishmentState, TokenValidMoveState, TokenInputState,
           TokenDiceAccumulationInputState, UserActionState, UserActionReceivedState, TokenMoveState,
           TokenAutoMoveState, TokenReachedState, TokenDieState, TurnSwitchState, ChangeTurnState,
           CheckGameOverState, GameOverState, ShowResultState, StartWatchGameState, GameExitState,
           PlayerLeftState, GameSyncState)

// What leads from one to another.
enum class LudoEvent {
  SetPlayerData,
  StartGame,
  OnStartedGame,
  OnResumeGame,
  OnClickDice,
  // Leads to DiceRollState from each of the five states that take it, even after the search for
  // moves has begun.
  OnClickUndo,
  RollDiceFromServer,
  OnDiceRolled,
  OnRolled6,
  OnRolled3Consecutive6InOffline,
  // Online the third six leads to DicePunishmentState, which waits for the server to switch the
  // turn or for an undo; offline the turn switches at once.
  OnRolled3Consecutive6InOnline,
  ReRollRewardOnKilledToken,
  FindValidTokenMovesOnLoadGame,
  FindValidTokenMovesAfterRoll,
  FindValidTokenMovesAfterWin,
  OnFoundValidTokenMoves,
  NotFoundAnyValidTokenMove,
  UserActionOnClickToken,
  UserActionOnAutoMove,
  MoveTokenFromAutoMove,
  OnClickToken,
  OnOpenAccumulationPopUp,
  OnHideAccumulationPopUp,
  OnClickAccumulationValue,
  UserActionOnClickAccumulationValue,
  // After the player's own move it leads from UserActionState straight to TokenMoveState; from
  // TokenInputState or GameSyncState it goes through UserActionReceivedState.
  UserActionResponseFromServer,
  RunAutoMove,
  OnTokenReached,
  OnTokenReachedHome,
  StillExistValidTokenMoves,
  KillToken,
  SwitchTurnFromServer,
  OnSwitchedTurn,
  ReRollRewardOnReachedHome,
  GameOver,
  GameOverFromServer,
  ShowResult,
  ExitGame,
  OnCurTurnPlayerLeft,
  GameSync,
  NeedToRollDiceAfterSync,
  NeedToTakeUserActionAfterSync,
};
ENUM_NAMES(LudoEvent, SetPlayerData, StartGame, OnStartedGame, OnResumeGame, OnClickDice, OnClickUndo,
           RollDiceFromServer, OnDiceRolled, OnRolled6, OnRolled3Consecutive6InOffline,
           OnRolled3Consecutive6InOnline, ReRollRewardOnKilledToken, FindValidTokenMovesOnLoadGame,
           FindValidTokenMovesAfterRoll, FindValidTokenMovesAfterWin, OnFoundValidTokenMoves,
           NotFoundAnyValidTokenMove, UserActionOnClickToken, UserActionOnAutoMove, MoveTokenFromAutoMove,
           OnClickToken, OnOpenAccumulationPopUp, OnHideAccumulationPopUp, OnClickAccumulationValue,
           UserActionOnClickAccumulationValue, UserActionResponseFromServer, RunAutoMove, OnTokenReached,
           OnTokenReachedHome, StillExistValidTokenMoves, KillToken, SwitchTurnFromServer, OnSwitchedTurn,
           ReRollRewardOnReachedHome, GameOver, GameOverFromServer, ShowResult, ExitGame, OnCurTurnPlayerLeft,
           GameSync, NeedToRollDiceAfterSync, NeedToTakeUserActionAfterSync)

// Plays a match from its first state to its result. The states stand in match/states/, the ways between them
// in one table.
class LudoStateMachine : public CounterBasedStateMachine {
 public:
  void Initialize() override;
  // Without a state, for players who watch the rest of an online match: waits until the server has told how
  // it stands.
  void RestartStateMachine(State* start = nullptr) override;

  void Fire(LudoEvent event, const std::any& data = {}, int counter = -1) {
    ExecuteEvent(NameOf(event), data, counter);
  }
  // False while there is no current state. Names are compared, not objects, so a practice state
  // counts as the usual one whose place it takes.
  bool Is(LudoStateType type) const { return CurrentState() && CurrentState()->Name == NameOf(type); }
  // at() throws std::out_of_range for a type without a state, which is each of them before
  // Initialize.
  State& StateOf(LudoStateType type) { return *states.at(type); }

 private:
  std::map<LudoStateType, std::shared_ptr<State>> states;
};
