#pragma once

#include "match/states/LudoState.h"

// The first: lets the board appear.
class LoadState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  Routine LoadGameData();
};

// Seats the players and puts their tokens where they begin. An online match waits here for its other players.
class SetPlayerDataState : public LudoState {
 public:
  void Enter(const std::any&) override;
};

// Announces the match, then the first turn begins.
class StartGameState : public LudoState {
 public:
  void Enter(const std::any&) override;

 private:
  void Begin();
};
