#pragma once

#include "app/OfPlayer.h"
#include "tutorial/TutorialProgress.h"
#include "tutorial/eFTUEState.h"

// The step of the tutorials that the player is in.
struct FtueFSM {
  static eFTUEState CurrentState() { return eFTUEState(OfPlayer<TutorialProgress>().ftueLevel); }
  static bool IsCurrentState(eFTUEState state) { return CurrentState() == state; }
};
