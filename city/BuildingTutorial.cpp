#include "city/BuildingTutorial.h"

#include "app/FtueFSM.h"
#include "app/TellIfOffline.h"

namespace {
bool IsOn() {
  return FtueFSM::IsCurrentState(eFTUEState::BuildFirstBuilding);
}
}  // namespace

bool BuildingTutorial::HasConnection() {
  return !(IsOn() ? WaitIfOffline() : TellIfOffline());
}
