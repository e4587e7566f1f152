#pragma once

#include "match/states/LudoState.h"

// A token has come home: has its seat won, is the match over, or does it roll again?
class CheckGameOverState : public LudoState {
 public:
  void Enter(const std::any&) override;
};

// Says who has won.
class GameOverState : public LudoState {
 public:
  void Enter(const std::any&) override;
};

// The end: the result comes up.
class ShowResultState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  Routine ShowOfflineResult();
};
