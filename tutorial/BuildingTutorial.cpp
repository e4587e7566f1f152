#include "tutorial/BuildingTutorial.h"

#include "net/InternetReachability.h"
#include "tutorial/FtueFSM.h"

namespace {
bool IsOn() {
  return FtueFSM::IsCurrentState(eFTUEState::BuildFirstBuilding);
}
}  // namespace

bool BuildingTutorial::HasConnection() {
  auto connection = InternetReachability::Instance();
  if (connection->IsConnectionAvailable(!IsOn())) return true;
  if (IsOn()) connection->ShowNoInternetForFTUE();
  return false;
}
