#include "app/TimeFormator.h"

#include <fmt/format.h>

#include "app/TimerUtility.h"
#include "base/DateTime.h"
#include "engine/Engine.h"

std::string TimeFormator::FormatedTime(int64_t seconds) {
  int64_t days = seconds / 86400;
  return fmt::format("{}{:02}:{:02}:{:02}", days > 0 ? fmt::format("{:02}:", days) : "", seconds / 3600 % 24,
                     seconds / 60 % 60, seconds % 60);
}

std::string TimeFormator::FormatedTimeForOffers(int64_t seconds) {
  return TimerUtility::GetFormattedTime(seconds);
}

std::string TimeFormator::GetFormatedCurrentDate() {
  return DateTime::Local(TheLoop().UtcMilliseconds()).Shown("ddd, dd MMM yyyy");
}

std::string TimeFormator::GetFormatedCurrentTime() {
  return DateTime::Local(TheLoop().UtcMilliseconds()).Shown("HH:mm:ss");
}
