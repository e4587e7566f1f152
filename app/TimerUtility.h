#pragma once

#include <cstdint>
#include <string>

// Whole seconds as players read them.
struct TimerUtility {
  static std::string GetFormattedTime(int64_t seconds);             // 59s, 05m:09s, 01d:01h:01m:01s
  static std::string GetFormattedTimeForIapEvent(int64_t seconds);  // the same, but 01d:01h
  static std::string GetTimeFormat(int64_t seconds);                // the largest two: 02h:14m
  static std::string GetDuration(int64_t seconds);                  // in one unit: 8h, 90m
  static std::string GetTimeWithoutIndiacator(int64_t seconds);     // at least 00h:00m:59s
  static std::string GetTimeWithoutIndiacator1(int64_t seconds);    // at least 00m:59s
};
