#pragma once

#include <algorithm>

#include "app/OfPlayer.h"
#include "net/PlayerProfile.h"
#include "tutorial/TutorialProgress.h"
#include "tutorial/eFTUEState.h"

// The step of the tutorials that the player is in.
struct FtueFSM {
  // The server leads on with each deed; without it the device knows how far the player was.
  static eFTUEState CurrentState() {
    int known = OfPlayer<TutorialProgress>().ftueLevel;
    return eFTUEState(std::max(known, ThePlayer().ftueLevel));
  }
  static bool IsCurrentState(eFTUEState state) { return CurrentState() == state; }
};
