#pragma once

#include <string>

#include "base/DateTime.h"

// What the device is, and times as players and logs read them.
struct Utils {
  static std::string GetPlatfromCode() { return "2"; }
  // A guest's only proof of who they are: it belongs in the login request and nowhere else.
  static std::string GetDeviceID();
  static std::string GetDeviceModel();
  static int GetDeviceRAM();  // megabytes
  static std::string GetDeviceOS();
  static std::string GetDeviceGPUName();

  // Milliseconds since 1970 began in UTC, as the device's own time.
  static DateTime FormattedUTC(double milliseconds);
  static DateTime RecordTimeNow();
  // "250 ms" or "1.25 sec" since then.
  static std::string RecordTimeDiff(const DateTime& since);
};
