/*
 * Runs posted calls, socket handlers and timers on the caller's thread, round after round until
 * none is ready. Timers stand in a map ordered by due time that holds them only weakly: the handle
 * owns the call, so dropping it is enough to cancel. Guarded keeps an exception from leaving the
 * loop. Time comes from the system or, when driven, from Advance.
 */
#include "base/Loop.h"

#include <sys/resource.h>
#include <time.h>

#include <boost/asio/post.hpp>
#include <chrono>
#include <utility>

#include "base/Io.h"
#include "base/Log.h"

namespace {

constexpr int64_t kDrivenUtc = 1'767'225'600'000;  // the first moment of 2026

// It goes on while the computer sleeps, as std::chrono's steady clock doesn't.
int64_t SteadyMicroseconds() {
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return int64_t(now.tv_sec) * 1'000'000 + now.tv_nsec / 1000;
}
int64_t DeviceUtc() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// A failure ends neither the loop nor what else it carries.
template <class F>
auto Guarded(F&& call) -> decltype(call()) {
  try {
    return call();
  } catch (const std::exception& e) {
    Log::Error("a call from the loop failed: {}", e.what());
  } catch (...) {
    Log::Error("a call from the loop failed");
  }
  // A failed call counts as one handled, so Settle goes round again for what is still waiting.
  return decltype(call())(1);
}

// A desktop lets programs open 1,024 files unless they ask for more. A server with many players needs that:
// each phone has several connections.
void AllowManyFiles() {
  rlimit files{};
  if (::getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  ::setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace

Loop::Loop(Time time)
    : io(std::make_unique<Io>()),
      driven(time == Time::Driven),
      startedAt(SteadyMicroseconds()),
      utcAtStart(kDrivenUtc) {
  AllowManyFiles();
}
Loop::~Loop() = default;

double Loop::Now() const {
  return driven ? drivenNow : double(SteadyMicroseconds() - startedAt) / 1e6;
}
int64_t Loop::UtcMilliseconds() const {
  return driven ? utcAtStart + int64_t(drivenNow * 1000) : DeviceUtc();
}
void Loop::SetUtc(int64_t ms) {
  // Stores the offset that makes the clock read ms now: at 5 seconds, 100000 is kept as 95000.
  utcAtStart = ms - int64_t(drivenNow * 1000);
}

Loop::Timer Loop::After(double seconds, std::function<void()> call) {
  Timer timer;
  timer.call = std::make_shared<std::function<void()>>(std::move(call));
  timers.emplace(Now() + seconds, timer.call);
  return timer;
}

void Loop::Post(std::function<void()> call) {
  boost::asio::post(io->context, std::move(call));
}

int Loop::RunTimers() {
  int count = 0;
  // Allows for rounding: ten steps of 0.1 add up to 0.9999999999999999, and a timer due at 1 must
  // still run.
  double now = Now() + 1e-9;
  while (!timers.empty() && timers.begin()->first <= now) {
    auto call = timers.begin()->second.lock();
    timers.erase(timers.begin());
    if (!call || !*call) continue;
    // Emptied before it runs, so IsDue is already false within the call, and the call may drop or
    // replace its own handle.
    auto due = std::exchange(*call, nullptr);
    count += Guarded([&] {
      due();
      return 1;
    });
  }
  return count;
}

int Loop::Settle() {
  int whole = 0;
  for (int count = 1; count > 0; whole += count)
    count = Guarded([&] { return int(io->context.poll()); }) + RunTimers();
  return whole;
}

void Loop::WaitUntil(double until) {
  Settle();
  for (double now = Now(); now < until; now = Now()) {
    double next = timers.empty() ? until : std::min(until, timers.begin()->first);
    auto wait = std::chrono::microseconds(std::max<int64_t>(0, int64_t((next - now) * 1e6)));
    // The work guard in Io keeps the context from stopping when it has nothing to do; otherwise
    // this would return at once instead of waiting.
    Guarded([&] { return int(io->context.run_one_for(wait)); });
    Settle();
  }
}

void Loop::Advance(double seconds) {
  // What is ready now still sees the old time, and its timers count from there.
  Settle();
  drivenNow += seconds;
  Settle();
}
