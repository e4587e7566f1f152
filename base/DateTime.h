#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// A moment by the calendar, in UTC or the device's own time.
struct DateTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;
  int weekday = 4;  // 0 is Sunday

  // From and to milliseconds since 1970 began in UTC.
  static DateTime Utc(int64_t milliseconds);
  static DateTime Local(int64_t milliseconds);
  int64_t AsUtc() const;
  int64_t AsLocal() const;

  // "yyyy-MM-dd HH:mm:ss.fff", "d MMM yyyy", "dddd"...: names in English.
  std::string Shown(std::string_view format) const;
  // "2026-12-22T20:15:00Z", with or without parts of a second; 0 when it is no such text.
  static int64_t FromIso(std::string_view text);
};
std::string ToIso(int64_t milliseconds);
