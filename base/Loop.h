#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>

// The one loop on which everything happens, and its clock. Nothing in the game blocks or starts threads:
// sockets, requests and time limits all come back here.
//
// The clock is real or driven. A driven one moves only by Advance, which first lets everything that is ready
// settle, so that minutes pass in a moment and always the same way.
class Loop {
 public:
  enum class Time { Real, Driven };
  explicit Loop(Time time = Time::Real);
  ~Loop();
  Loop(const Loop&) = delete;
  Loop& operator=(const Loop&) = delete;

  double Now() const;  // seconds since the loop began
  // The device's clock in milliseconds since 1970; a driven one begins at a fixed moment.
  int64_t UtcMilliseconds() const;
  void SetUtc(int64_t milliseconds);  // of a driven clock

  // A call that is still to come. Letting go of the handle cancels it.
  class Timer {
   public:
    Timer() = default;
    void Cancel() { call.reset(); }
    bool IsDue() const { return call && *call; }

   private:
    friend class Loop;
    std::shared_ptr<std::function<void()>> call;
  };
  [[nodiscard]] Timer After(double seconds, std::function<void()> call);
  // Soon, but not within the caller.
  void Post(std::function<void()> call);

  // Handles whatever is ready, until nothing more is. Returns how much there was.
  int Settle();
  // Handles what comes until that moment. The real loop's only wait.
  void WaitUntil(double now);
  // Moves a driven clock on, and settles.
  void Advance(double seconds);

  // For those who open sockets: its io_context (see base/Io.h).
  struct Io;
  Io& SocketIo() { return *io; }

 private:
  int RunTimers();

  std::unique_ptr<Io> io;
  bool driven;
  double drivenNow = 0;
  int64_t startedAt = 0, utcAtStart = 0;
  std::multimap<double, std::weak_ptr<std::function<void()>>> timers;
};
