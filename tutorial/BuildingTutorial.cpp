#include "tutorial/BuildingTutorial.h"

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/Unbuilt.h"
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

void BuildingTutorial::Passed(FTUE_PARAMETERS step) {
  if (!IsOn()) return;
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::ftue_events, step);
  Unbuilt("FtueFSM.UpdateInnerState");
}
