#pragma once

#include "match/states/MoveStates.h"
#include "match/states/RollStates.h"

// The practice match goes the same ways as every other. These states stand in the places of the usual ones:
// each shows the page that belongs to it, and only what that points at can be tapped.

class FtueDiceInputState : public DiceInputState {
 public:
  void Enter(const std::any&) override;
  void Exit() override;
};

// The dice fall as the lesson needs it.
class FtueDiceRollState : public DiceRollState {
  int GetDiceNum() override;
};

class FtueTokenInputState : public TokenInputState {
 public:
  void Enter(const std::any&) override;
  void Exit() override;
};

class FtueTokenDiceAccuInputState : public TokenDiceAccumulationInputState {
 public:
  void Enter(const std::any& values) override;
  void Exit() override;
};

// The first token is on its way: the lesson goes on shortly before the end of the match.
class FtueSwitchTurnState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  Routine GoOnLater();
  static void StageBoard();
};
