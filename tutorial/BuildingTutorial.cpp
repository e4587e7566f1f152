#include "tutorial/BuildingTutorial.h"

#include "app/FtueFSM.h"
#include "app/TellIfOffline.h"
#include "net/InternetReachability.h"

namespace {
bool IsOn() {
  return FtueFSM::IsCurrentState(eFTUEState::BuildFirstBuilding);
}
}  // namespace

bool BuildingTutorial::HasConnection() {
  if (!IsOn()) return !TellIfOffline();
  auto connection = InternetReachability::Instance();
  if (connection->IsConnectionAvailable()) return true;
  connection->ShowNoInternetForFTUE();
  return false;
}
