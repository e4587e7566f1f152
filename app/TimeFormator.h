#pragma once

#include <cstdint>
#include <string>

// Durations and the device's clock, as texts.
struct TimeFormator {
  static std::string FormatedTime(int64_t seconds);           // 05:09:03, 01:05:09:03 with days
  static std::string FormatedTimeForOffers(int64_t seconds);  // 03s, 09m:03s, 01d:05h:09m:03s
  static std::string GetFormatedCurrentDate();                // Sun, 20 Dec 2026, in the player's language
  static std::string Translated(std::string date);            // of one that was kept: "Sun,20 Dec 2026"
  static std::string GetFormatedCurrentTime();                // 17:05:09
};
