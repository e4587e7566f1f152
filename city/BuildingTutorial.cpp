/*
 * Chooses the offline check by tutorial step: WaitIfOffline before BuildFirstBuildingComplete or
 * in BankRepairState, TellIfOffline otherwise.
 */
#include "city/BuildingTutorial.h"

#include "app/FtueFSM.h"
#include "app/TellIfOffline.h"

namespace {
bool IsOn() {
  auto step = FtueFSM::CurrentState();
  return step < eFTUEState::BuildFirstBuildingComplete || step == eFTUEState::BankRepairState;
}
}  // namespace

bool BuildingTutorial::HasConnection() {
  return !(IsOn() ? WaitIfOffline() : TellIfOffline());
}
