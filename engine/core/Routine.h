#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

class Component;
class Entity;

// What a routine waits for. Every wait gives up control at least once, so waiting for no time at all means
// the next frame.
struct Wait {
  enum class For { Time, Frames, FrameEnd, Condition };
  For what = For::Frames;
  double seconds = 0;
  std::function<bool()> condition;
};
Wait Seconds(double seconds);
Wait NextFrame();
Wait FrameEnd();

// The condition is checked once a frame. It may outlive the line it is written in, so it captures only
// `this`, references to the routine's own variables, or plain numbers.
template <class F>
Wait Until(F condition) {
  static_assert(std::is_trivially_copyable_v<F>, "capture only this, references and plain numbers");
  return {Wait::For::Condition, 0, condition};
}

// A routine that runs across frames, immediately up to its first wait. It belongs to the component whose
// member function it is, until another takes it over with Component::Run or a routine waits for it; it ends
// when its owner is hidden or destroyed. Copies refer to the same routine; dropping them doesn't stop it.
class Routine {
 public:
  struct promise_type;

  Routine() = default;
  bool IsRunning() const;
  // Ends it and what it waits for. One that stops itself finishes its current step.
  void Stop();

 private:
  struct State;
  friend class Routines;
  friend class Component;
  friend class SceneObject;
  explicit Routine(std::shared_ptr<State> state) : state(std::move(state)) {}
  std::shared_ptr<State> state;
};

// The waiting routines of a run.
class Routines {
 public:
  ~Routines();
  void RunWaiting(double gameTime);
  void RunFrameEnd();

 private:
  friend class Routine;
  friend class Component;
  friend class SceneObject;
  using State = Routine::State;
  struct Waiting {
    double wakesAt;
    long notBefore;  // the count of frames at which it may go on
    std::shared_ptr<State> state;
  };

  void Begin(const std::shared_ptr<State>& state, Component* owner);
  void Suspend(State& state, Wait wait);
  void SuspendFor(State& state, const std::shared_ptr<State>& other);
  void Stop(const std::shared_ptr<State>& state);
  void StopAll(Component& owner);
  void GiveTo(const std::shared_ptr<State>& state, Component* owner);
  void Finish(State& state);
  void Step(const std::shared_ptr<State>& state);
  bool IsDue(const Waiting& waiting) const;

  double now = 0;
  long frame = 0;
  std::vector<Waiting> waiting, atFrameEnd;
};

struct Routine::State : std::enable_shared_from_this<State> {
  std::coroutine_handle<> frame;
  Component* owner = nullptr;
  std::shared_ptr<Entity> inside;  // keeps the memory that the routine runs in
  std::function<bool()> condition;
  std::shared_ptr<State> waitsFor;
  std::weak_ptr<State> waiter;
  bool running = true, stopped = false, done = false;
};

struct Routine::promise_type {
  promise_type() { Begin(nullptr); }
  template <class Self, class... Arguments>
  promise_type(Self& self, Arguments&&...) {
    if constexpr (std::is_base_of_v<Component, std::remove_cvref_t<Self>>)
      Begin(const_cast<std::remove_cvref_t<Self>*>(&self));
    else
      Begin(nullptr);
  }

  Routine get_return_object();
  std::suspend_never initial_suspend() noexcept { return {}; }
  struct End {
    bool await_ready() noexcept { return false; }
    void await_suspend(std::coroutine_handle<promise_type> h) noexcept;
    void await_resume() noexcept {}
  };
  End final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();

  struct Pause {
    promise_type* promise;
    Wait wait;
    std::shared_ptr<State> other;
    bool await_ready() { return false; }
    void await_suspend(std::coroutine_handle<>);
    void await_resume() {}
  };
  Pause await_transform(Wait wait) { return {this, std::move(wait), nullptr}; }
  Pause await_transform(Routine other) { return {this, NextFrame(), std::move(other.state)}; }
  // Anything that can tell when it is done: a request, a download, an animation.
  template <class T>
  requires requires(const T& t) { bool(t.IsDone()); }
  Pause await_transform(T request) {
    return {this, {Wait::For::Condition, 0, [request] { return request.IsDone(); }}, nullptr};
  }

  std::shared_ptr<State> state = std::make_shared<State>();

 private:
  void Begin(Component* owner);
};
