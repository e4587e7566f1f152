#pragma once

#include "match/states/LudoState.h"

// Waits for the roll of the seat in turn.
class DiceInputState : public LudoState {
 public:
  void Enter(const std::any&) override;
  void Exit() override;

 private:
  void ActivateIndicator();
  void CloseChats();
};

// What a roll brings when the server has made it: the value, and whether it takes the place of the last one.
struct ServerRoll {
  int value = 0;
  bool instead = false;
};

// Draws the value, or takes the server's, and lets the dice tumble.
class DiceRollState : public LudoState {
 public:
  void Enter(const std::any& data) override;

 protected:
  virtual int GetDiceNum();

 private:
  Routine Tumble(int value);
};

// Shows the face and goes on as the rules say.
class DiceRollFinishState : public LudoState {
 public:
  void Enter(const std::any&) override;
};
