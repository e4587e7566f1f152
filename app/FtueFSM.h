#pragma once

#include "app/eFTUEState.h"

// The step of the tutorials that the player is in.
struct FtueFSM {
  // The server leads on with each deed; without it the device knows how far the player was.
  static eFTUEState CurrentState();
  static bool IsCurrentState(eFTUEState state) { return CurrentState() == state; }
};
