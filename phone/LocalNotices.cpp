/*
 * Keeps a short list of notices and shows each when its time comes. Schedule puts a notice at the
 * front and starts a timer, which calls ShowDue; that hands what is due to `shows` or, when it
 * isn't set, to the desktop. CancelAll drops the timers and marks what was still due, so that the
 * list can tell what came of it.
 */
#include "phone/LocalNotices.h"

#include <spawn.h>

#include "base/DateTime.h"
#include "base/Log.h"
#include "engine/Engine.h"

extern char** environ;

namespace {

constexpr size_t kRemembered = 6;

// The desktop's own program for it, called without a shell: no text can be more than a text.
void ShowOnDesktop(const LocalNotices::Notice& notice) {
  // After "--" nothing is read as an option, so a title may begin with a dash. The null at the end
  // is what posix_spawnp needs to find the end of the list.
  const char* arguments[] = {"notify-send",        "--app-name=Varnel", "--",
                             notice.title.c_str(), notice.text.c_str(), nullptr};
  pid_t child = 0;
  if (posix_spawnp(&child, "notify-send", nullptr, nullptr, const_cast<char**>(arguments), environ) != 0)
    Log::Info("the desktop shows no notices");
}

}  // namespace

void LocalNotices::Schedule(const std::string& title, const std::string& text, double seconds) {
  int64_t at = TheLoop().UtcMilliseconds() + int64_t(seconds * 1000);
  notices.insert(notices.begin(), {title, text, at});
  if (notices.size() > kRemembered) notices.pop_back();
  // The timer passes the planned time instead of reading the clock again, so a clock that was set
  // back can't make the notice look early.
  timers.push_back(TheLoop().After(seconds, [this, at] { ShowDue(at); }));
}

void LocalNotices::ShowDue(int64_t now) {
  for (auto& notice : notices) {
    if (notice.state != Notice::Due || notice.at > now) continue;
    notice.state = Notice::Shown;
    shows ? shows(notice) : ShowOnDesktop(notice);
  }
}

void LocalNotices::CancelAll() {
  timers.clear();
  for (auto& notice : notices)
    if (notice.state == Notice::Due) notice.state = Notice::Cancelled;
}

std::string LocalNotices::List() const {
  // In the order of Notice::State, whose value is the index.
  constexpr const char* kStates[] = {"due", "shown", "cancelled"};
  std::string list;
  for (auto& notice : notices)
    list += fmt::format("{}  {} ({})\n", DateTime::Local(notice.at).Shown("dd MMM HH:mm"), notice.title,
                        kStates[notice.state]);
  return list;
}
