#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>

// The log: one line for each thing worth knowing, to the console and to whoever listens.
class Log {
 public:
  enum class Level { Info, Warning, Error, None };

  template <class... A>
  static void Info(fmt::format_string<A...> text, A&&... arguments) {
    if (IsOn(Level::Info)) Write(Level::Info, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void Warning(fmt::format_string<A...> text, A&&... arguments) {
    if (IsOn(Level::Warning)) Write(Level::Warning, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  static void Error(fmt::format_string<A...> text, A&&... arguments) {
    if (IsOn(Level::Error)) Write(Level::Error, fmt::format(text, std::forward<A>(arguments)...));
  }
  static void Write(Level level, const std::string& line);

  // What reaches the console. Listeners hear everything.
  static void SetLevel(Level lowest);
  static bool IsOn(Level level);

  // Hears every line for as long as it exists: the crash reports, the diagnostic log, a test.
  class Listener {
   public:
    explicit Listener(std::function<void(Level, const std::string&)> hear);
    ~Listener();
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

   private:
    friend class Log;
    std::function<void(Level, const std::string&)> hear;
  };
};
