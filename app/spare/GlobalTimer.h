#pragma once

#include "app/spare/DeviceTimer.h"

// A countdown on the server's clock: it waits as long as that isn't known.
class GlobalTimer : public DeviceTimer {
 public:
  // Without telling anybody. What is stored stays, to be resumed.
  void StopGlobalTimer() { StopRoutines(); }

 private:
  int64_t Now() const override;
  bool IsClockKnown() const override;
};
