/*
 * Starts, parks, resumes and ends coroutines. An await hands the routine to Suspend, which queues
 * it in `waiting` or `atFrameEnd`, or to SuspendFor, which links it to another routine; RunWaiting
 * and RunFrameEnd resume it through Step. Whether it returns, throws or is stopped, it ends in
 * Finish, which frees the coroutine frame. `running` marks a routine that is in the middle of a
 * step, whose frame mustn't be freed yet.
 */
#include "engine/core/Routine.h"

#include <limits>

#include "engine/core/Component.h"
#include "engine/core/Run.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"

namespace {
// Below any game time, so that IsDue depends on the frame count alone.
constexpr double kAtOnce = -std::numeric_limits<double>::infinity();
}

Wait Seconds(double seconds) {
  return {Wait::For::Time, seconds, nullptr};
}
Wait NextFrame() {
  return {Wait::For::Frames, 0, nullptr};
}
Wait FrameEnd() {
  return {Wait::For::FrameEnd, 0, nullptr};
}

bool Routine::IsRunning() const {
  return state && !state->done;
}

void Routine::Stop() {
  if (state) Of<Routines>().Stop(std::shared_ptr<State>(state));
}

Routine Routine::promise_type::get_return_object() {
  state->frame = std::coroutine_handle<promise_type>::from_promise(*this);
  return Routine(state);
}

void Routine::promise_type::Begin(Component* owner) {
  Of<Routines>().Begin(state, owner);
}

void Routine::promise_type::unhandled_exception() {
  // Rethrown inside Guard only to be logged; the routine then passes through End as if it had
  // returned, and one waiting for it goes on.
  Run::Current().Guard("a routine", state->inside.get(), [] { throw; });
}

void Routine::promise_type::End::await_suspend(std::coroutine_handle<promise_type> h) noexcept {
  std::shared_ptr<State> state = h.promise().state;
  state->running = false;
  Of<Routines>().Finish(*state);
}

void Routine::promise_type::Pause::await_suspend(std::coroutine_handle<>) {
  // Suspending may end the routine and free this very object, so nothing of it is touched afterwards.
  std::shared_ptr<State> state = promise->state;
  state->running = false;
  if (state->stopped)
    Of<Routines>().Finish(*state);
  else if (other)
    Of<Routines>().SuspendFor(*state, std::shared_ptr<State>(other));
  else
    Of<Routines>().Suspend(*state, std::move(wait));
}

Routines::~Routines() {
  // Stopping one can queue the routine that waited for it, so this goes on until both lists are
  // empty.
  while (!waiting.empty() || !atFrameEnd.empty()) {
    auto& list = waiting.empty() ? atFrameEnd : waiting;
    std::shared_ptr<State> state = std::move(list.back().state);
    list.pop_back();
    if (!state->done) Stop(state);
  }
}

void Routines::Begin(const std::shared_ptr<State>& state, Component* owner) {
  if (!owner) return;
  state->inside = owner->Object().shared_from_this();
  GiveTo(state, owner);
}

void Routines::GiveTo(const std::shared_ptr<State>& state, Component* owner) {
  if (state->done) return;
  if (state->owner) std::erase(state->owner->routines, state);
  state->owner = owner;
  if (owner) owner->routines.push_back(state);
}

void Routines::Suspend(State& state, Wait wait) {
  state.condition = std::move(wait.condition);
  double wakesAt = wait.what == Wait::For::Time ? Of<Stage>().Time() + wait.seconds : kAtOnce;
  if (wait.what == Wait::For::FrameEnd)
    atFrameEnd.push_back({kAtOnce, 0, state.shared_from_this()});
  else
    waiting.push_back({wakesAt, frame + 1, state.shared_from_this()});
}

void Routines::SuspendFor(State& state, const std::shared_ptr<State>& other) {
  if (other->done) return Suspend(state, NextFrame());
  // Hiding its former component no longer stops it; stopping its waiter does.
  GiveTo(other, nullptr);
  state.waitsFor = other;
  other->waiter = state.weak_from_this();
}

void Routines::Stop(const std::shared_ptr<State>& state) {
  if (state->done || state->stopped) return;
  state->stopped = true;
  if (auto other = std::move(state->waitsFor)) Stop(other);
  // The frame of a running one is still in use; it is finished when it next suspends or returns.
  if (!state->running) Finish(*state);
}

void Routines::StopAll(Component& owner) {
  for (auto& state : std::vector(owner.routines)) Stop(state);
}

void Routines::Finish(State& state) {
  state.done = true;
  // Held until this returns, so that destructors in the frame still find the component's memory.
  std::shared_ptr<Entity> inside = std::move(state.inside);
  if (auto waiter = state.waiter.lock(); waiter && !waiter->done && !waiter->stopped) {
    waiter->waitsFor = nullptr;
    // Due in the present frame: if RunWaiting is under way, its loop reaches this entry in the
    // same pass.
    waiting.push_back({kAtOnce, frame, std::move(waiter)});
  }
  if (state.owner) {
    auto& list = state.owner->routines;
    state.owner = nullptr;
    std::erase_if(list, [&](auto& s) { return s.get() == &state; });
  }
  state.condition = nullptr;
  if (auto frame = std::exchange(state.frame, nullptr)) frame.destroy();
}

bool Routines::IsDue(const Waiting& w) const {
  return w.notBefore <= frame && w.wakesAt <= now;
}

void Routines::Step(const std::shared_ptr<State>& state) {
  if (state->done) return;
  state->running = true;
  state->condition = nullptr;
  state->frame.resume();
}

void Routines::RunWaiting(double gameTime) {
  now = gameTime;
  ++frame;
  // Entries that stay are moved to the front. With A due and B not, A waits anew at index 2, B
  // moves to 0, A to 1, and the list is cut to 2.
  size_t kept = 0;
  // Those who begin to wait meanwhile stand at the end; only those whose routine has just ended go on at
  // once.
  for (size_t i = 0; i < waiting.size(); ++i) {
    bool due = IsDue(waiting[i]);
    if (due && waiting[i].state->condition) {
      // A copy, because the condition may start routines and so make the vector move its entries,
      // or may stop this very one.
      auto asked = waiting[i].state;
      if (!Run::Current().Guard("a routine's condition", asked->inside.get(),
                                [&] { due = asked->condition && asked->condition(); })) {
        Stop(asked);
        continue;
      }
      if (asked->done) continue;
    }
    if (due) {
      auto state = std::move(waiting[i].state);
      Step(state);
    } else {
      if (kept != i) waiting[kept] = std::move(waiting[i]);
      ++kept;
    }
  }
  waiting.resize(kept);
}

void Routines::RunFrameEnd() {
  // Taken out first, so a routine that waits for the frame's end again waits for the next one.
  auto due = std::exchange(atFrameEnd, {});
  for (auto& w : due) Step(w.state);
}
