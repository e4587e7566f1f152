/*
 * Puts TimeManagement's UTC in place of the device's clock; until its status is SYNCED, the
 * inherited Tick waits.
 */
#include "app/spare/GlobalTimer.h"

#include "app/spare/TimeManagement.h"
#include "engine/template/Templates.h"

COMPONENT(GlobalTimer);

int64_t GlobalTimer::Now() const {
  return TimeManagement::Instance()->GetCurrentTime(TimeManagement::TimeStandards::UTC).AsUtc();
}

bool GlobalTimer::IsClockKnown() const {
  return TimeManagement::Instance()->pCurrStatus() == TimeManagement::Status::SYNCED;
}
