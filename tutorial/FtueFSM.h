#pragma once

#include "tutorial/eFTUEState.h"

// The step of the tutorials that the player is in.
struct FtueFSM {
  // The server leads on with each deed; without it the device knows how far the player was.
  static eFTUEState CurrentState();
  // The first chest comes beside the road, at whatever step the player is.
  static bool IsCurrentState(eFTUEState state);
};
