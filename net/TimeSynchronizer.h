#pragma once

#include <cstdint>

#include "base/DateTime.h"
#include "engine/core/Singleton.h"
#include "net/RestAPI.h"

// The clock in the server's time.
class TimeSynchronizer : public WholeRun<TimeSynchronizer> {
 public:
  enum class TimeStandards { UTC, IST };
  // Asks the server for its time; after each login.
  void RecordTimeStamp();
  // The server's time now, in milliseconds; the device's until the server has answered.
  int64_t CurrentTimeStamp() const;
  static DateTime GetCurrentTime(TimeStandards standard = TimeStandards::UTC);

 private:
  void OnTime(const CRestResponse& reply);
  void OnNoTime(const CRestErrorResponse&) {}
  int64_t _serverTimeStamp = 0;
  double arrived = 0;
};
