/*
 * Sends a line to the console when its level reaches the threshold, and to the listeners whatever
 * its level. Threshold and listeners are plain globals without a lock, so all calls belong on one
 * thread.
 */
#include "base/Log.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <vector>

namespace {

Log::Level lowest = Log::Level::Info;
std::vector<Log::Listener*> listeners;

}  // namespace

void Log::SetLevel(Level level) {
  lowest = level;
}
bool Log::IsOn(Level level) {
  // A listener hears lines below the threshold too, so they must still be formatted.
  return level >= lowest || !listeners.empty();
}

void Log::Write(Level level, const std::string& line) {
  if (level >= lowest) {
    auto now = std::chrono::system_clock::now().time_since_epoch();
    auto ms = std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
    std::time_t seconds = ms / 1000;
    std::tm utc{};
    gmtime_r(&seconds, &utc);
    constexpr char marks[] = " !E";
    // On a full disk nobody reads it, and the game goes on.
    std::fputs(fmt::format("{:02}:{:02}:{:02}.{:03} {} {}\n", utc.tm_hour, utc.tm_min, utc.tm_sec, ms % 1000,
                           marks[int(level)], line)
                   .c_str(),
               stderr);
  }
  // Over a copy, since a listener that is created while another hears would upset the iteration.
  for (auto listener : std::vector(listeners)) listener->hear(level, line);
}

Log::Listener::Listener(std::function<void(Level, const std::string&)> hear) : hear(std::move(hear)) {
  listeners.push_back(this);
}
Log::Listener::~Listener() {
  std::erase(listeners, this);
}
