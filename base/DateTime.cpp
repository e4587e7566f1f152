/*
 * Converts between milliseconds since 1970 and calendar parts, and between those and text. Split
 * serves both UTC and local time, with the C library function for the zone passed in; AsUtc and
 * AsLocal go back through ToParts. Shown follows a format of repeated letters, and the ISO
 * functions read and write UTC.
 */
#include "base/DateTime.h"

#include <fmt/format.h>

#include <cstdio>
#include <ctime>

namespace {

constexpr const char* kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                   "July",    "August",   "September", "October", "November", "December"};
constexpr const char* kDays[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                 "Thursday", "Friday", "Saturday"};

DateTime FromParts(const std::tm& t, int64_t milliseconds) {
  return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday,         t.tm_hour,
          t.tm_min,         t.tm_sec,     int(milliseconds), t.tm_wday};
}

std::tm ToParts(const DateTime& d) {
  std::tm t{};
  t.tm_year = d.year - 1900;
  t.tm_mon = d.month - 1;
  t.tm_mday = d.day;
  t.tm_hour = d.hour;
  t.tm_min = d.minute;
  t.tm_sec = d.second;
  // Lets mktime find out whether summer time holds on that day.
  t.tm_isdst = -1;
  return t;
}

DateTime Split(int64_t ms, std::tm* (*split)(const std::time_t*, std::tm*)) {
  // Keeps the part from 0 to 999 before 1970 too: -1 gives 999 and second -1, which is
  // 23:59:59.999 on the last day of 1969.
  int64_t part = (ms % 1000 + 1000) % 1000;
  std::time_t seconds = (ms - part) / 1000;
  std::tm t{};
  split(&seconds, &t);
  return FromParts(t, part);
}

}  // namespace

DateTime DateTime::Utc(int64_t ms) {
  return Split(ms, gmtime_r);
}
DateTime DateTime::Local(int64_t ms) {
  tzset();  // the device may be in another zone by now
  return Split(ms, localtime_r);
}

int64_t DateTime::AsUtc() const {
  // The library carries parts that are out of range, so 32 January counts as 1 February.
  std::tm t = ToParts(*this);
  return int64_t(timegm(&t)) * 1000 + millisecond;
}

int64_t DateTime::AsLocal() const {
  std::tm t = ToParts(*this);
  return int64_t(mktime(&t)) * 1000 + millisecond;
}

std::string DateTime::Shown(std::string_view format) const {
  std::string shown;
  for (size_t i = 0; i < format.size();) {
    char letter = format[i];
    size_t count = 1;
    while (i + count < format.size() && format[i + count] == letter) ++count;
    // The length of the run is the least width: 7 is "7" for one letter and "07" for two.
    auto number = [&](int value) { return fmt::format("{:0{}}", value, count); };
    switch (letter) {
      case 'y':
        shown += count == 2 ? fmt::format("{:02}", year % 100) : number(year);
        break;
      case 'M':
        shown += count < 3    ? number(month)
                 : count == 3 ? std::string(kMonths[month - 1], 3)
                              : kMonths[month - 1];
        break;
      case 'd':
        shown += count < 3 ? number(day) : count == 3 ? std::string(kDays[weekday], 3) : kDays[weekday];
        break;
      case 'H':
        shown += number(hour);
        break;
      case 'h':
        // Hours 0 and 12 both show as 12, and 15 as 3.
        shown += number(hour % 12 ? hour % 12 : 12);
        break;
      case 'm':
        shown += number(minute);
        break;
      case 's':
        shown += number(second);
        break;
      case 'f':
        // Cuts and doesn't round: 7 ms gives "0" for one letter and "007" for three; more than six
        // letters still give six digits.
        shown += fmt::format("{:03}000", millisecond).substr(0, count);
        break;
      case 't':
        shown += hour < 12 ? "AM" : "PM";
        break;
      default:
        // Other characters are copied as they stand. There is no quoting, so a word in the format
        // would have its m or d replaced.
        shown += format.substr(i, count);
    }
    i += count;
  }
  return shown;
}

int64_t DateTime::FromIso(std::string_view text) {
  DateTime d;
  int read = 0;
  std::string copy(text);
  // Fewer than six numbers give 0, the same value as the start of 1970. The %n isn't counted; it
  // tells where the seconds ended.
  if (std::sscanf(copy.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d%n", &d.year, &d.month, &d.day, &d.hour, &d.minute,
                  &d.second, &read) < 6)
    return 0;
  // Reads ".25" as 250 ms. Rounding can give 1000, as for ".9996", which AsUtc then adds as a full
  // second.
  if (read < int(copy.size()) && copy[size_t(read)] == '.')
    d.millisecond = int(std::strtod(copy.c_str() + read, nullptr) * 1000 + 0.5);
  return d.AsUtc();
}

std::string ToIso(int64_t ms) {
  return DateTime::Utc(ms).Shown("yyyy-MM-dd") + "T" + DateTime::Utc(ms).Shown("HH:mm:ss.fff") + "Z";
}
