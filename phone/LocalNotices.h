#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Loop.h"

// What the phone reminds its owner of while the game isn't seen. Here the desktop shows it, as long as the
// game runs; whoever closes the game isn't reminded.
class LocalNotices {
 public:
  struct Notice {
    std::string title, text;
    int64_t at = 0;  // milliseconds, UTC
    enum State { Due, Shown, Cancelled } state = Due;
  };
  void Schedule(const std::string& title, const std::string& text, double seconds);
  void CancelAll();
  // The last ones, the newest first: one in a line, with its time and what came of it.
  std::string List() const;
  const std::vector<Notice>& All() const { return notices; }
  std::function<void(const Notice&)> shows;  // instead of the desktop, when set

 private:
  void ShowDue(int64_t now);
  std::vector<Notice> notices;
  std::vector<Loop::Timer> timers;
};
