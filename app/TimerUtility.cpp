/*
 * Splits seconds into days, hours, minutes and seconds and joins the units that matter. The public
 * methods mostly differ in the limits they pass to Format.
 */
#include "app/TimerUtility.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// Days, hours, minutes and seconds from the largest that isn't 0, but at least so many of them, and no more
// than `withDays` once there are days.
std::string Format(int64_t seconds, size_t atLeast, size_t withDays = 4) {
  seconds = std::max<int64_t>(0, seconds);
  // 309 seconds become {0, 0, 5, 9}: leading zeros are skipped up to the 5, giving "05m:09s". With
  // atLeast 3 the hours stay as well.
  const int64_t units[] = {seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60};
  size_t first = 0;
  while (first < 4 - atLeast && units[first] == 0) ++first;
  size_t end = first == 0 ? withDays : 4;
  std::string text;
  for (size_t i = first; i < end; ++i)
    text += fmt::format("{}{:02}{}", i > first ? ":" : "", units[i], "dhms"[i]);
  return text;
}

}  // namespace

std::string TimerUtility::GetFormattedTime(int64_t seconds) {
  return Format(seconds, 1);
}

std::string TimerUtility::GetFormattedTimeForIapEvent(int64_t seconds) {
  return Format(seconds, 1, 2);
}

std::string TimerUtility::GetTimeFormat(int64_t seconds) {
  // The cut keeps seven characters, so "02h:14m:00s" becomes "02h:14m"; a lone "59s" is shorter
  // and stays whole.
  constexpr size_t kTwoUnits = sizeof "00h:00m" - 1;
  return Format(seconds, 1).substr(0, kTwoUnits);
}

std::string TimerUtility::GetDuration(int64_t seconds) {
  // Takes the largest unit that divides evenly: 28800 is "8h", but 5400 is "90m".
  for (auto [length, unit] : {std::pair(86400, 'd'), {3600, 'h'}, {60, 'm'}})
    if (seconds >= length && seconds % length == 0) return fmt::format("{}{}", seconds / length, unit);
  return fmt::format("{}s", seconds);
}

std::string TimerUtility::GetTimeWithoutIndiacator(int64_t seconds) {
  return Format(seconds, 3);
}

std::string TimerUtility::GetTimeWithoutIndiacator1(int64_t seconds) {
  return Format(seconds, 2);
}
