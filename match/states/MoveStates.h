#pragma once

#include "match/PawnStacks.h"
#include "match/states/LudoState.h"

// Finds what the seat in turn can play.
class TokenValidMoveState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  Routine PassTheTurn();
  Routine ChangeStateToAutoMove(Move move);
  Routine autoMove;
};

// Waits for the choice of a token.
class TokenInputState : public LudoState {
 public:
  void Enter(const std::any&) override;
  void Exit() override;
};

// A token can move by several values: waits for the choice of one.
class TokenDiceAccumulationInputState : public LudoState {
 public:
  void Enter(const std::any& token) override;
};

// There is only one thing to play: plays it.
class TokenAutoMoveState : public LudoState {
 public:
  void Enter(const std::any& move) override;
};

// Plays the chosen move and walks the token.
class TokenMoveState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  Routine MoveTokenTo(std::vector<int> way);
};

// Shows what the landing has brought: a brick, a kill, home.
class TokenReachedState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  void ReachHome();
  void Kill();
  Routine ShowKill();
  Routine WaitForAutoKillTokenToReachSpawn();
};

// Sends the killed tokens back to their bases.
class TokenDieState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  Routine TokenDieAnimation();
};

// The next seat has the turn.
class SwitchTurnState : public LudoState {
 public:
  void Enter(const std::any& data) override;

 private:
  void CheckForPawnPostions(const PawnStacks& stacks);
};
