/*
 * Takes the higher of the device's level and the profile's, so neither one lagging sets the player
 * back.
 */
#include "app/FtueFSM.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/TutorialProgress.h"
#include "net/PlayerProfile.h"

eFTUEState FtueFSM::CurrentState() {
  return eFTUEState(std::max(OfPlayer<TutorialProgress>().ftueLevel, ThePlayer().ftueLevel));
}
