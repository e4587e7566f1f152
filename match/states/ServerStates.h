#pragma once

#include "match/states/LudoState.h"

// Tells the server what the local player plays, and waits for its word.
class UserActionState : public LudoState {
 public:
  void Enter(const std::any&) override;
};

// Takes over what somebody else plays, as the server told it.
class UserActionReceivedState : public LudoState {
 public:
  void Enter(const std::any& onUserAction) override;
};
