/*
 * Turns durations and the current time into texts. The current date is first written with English
 * names in local time, then Translated swaps in the player's language.
 */
#include "app/TimeFormator.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/LocalizationManager.h"
#include "app/TimerUtility.h"
#include "base/DateTime.h"
#include "base/Text.h"
#include "engine/Engine.h"

std::string TimeFormator::FormatedTime(int64_t seconds) {
  // Days appear only from 86400 seconds on: 104943 gives "01:05:09:03", 18543 gives "05:09:03".
  int64_t days = seconds / 86400;
  return fmt::format("{}{:02}:{:02}:{:02}", days > 0 ? fmt::format("{:02}:", days) : "", seconds / 3600 % 24,
                     seconds / 60 % 60, seconds % 60);
}

std::string TimeFormator::FormatedTimeForOffers(int64_t seconds) {
  return TimerUtility::GetFormattedTime(seconds);
}

std::string TimeFormator::GetFormatedCurrentDate() {
  return Translated(DateTime::Local(TheLoop().UtcMilliseconds()).Shown("ddd,dd MMM yyyy"));
}

std::string TimeFormator::Translated(std::string date) {
  constexpr std::pair<const char*, const char*> kNames[] = {
      {"Sun Mon Tue Wed Thu Fri Sat", "date.days"},
      {"Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec", "date.months"}};
  for (auto [english, term] : kNames) {
    // Both lists are matched by position, so a translated term needs as many names, split by
    // single spaces, as the English one; at() throws if the list is too short.
    auto names = Split(english, ' '), own = Split(LocalizationManager::Instance()->GetTerm(term), ' ');
    auto named =
        std::ranges::find_if(names, [&](auto& name) { return date.find(name) != std::string::npos; });
    if (named != names.end()) date = Replace(date, *named, own.at(size_t(named - names.begin())));
  }
  return Replace(date, ",", ", ");
}

std::string TimeFormator::GetFormatedCurrentTime() {
  return DateTime::Local(TheLoop().UtcMilliseconds()).Shown("HH:mm:ss");
}
