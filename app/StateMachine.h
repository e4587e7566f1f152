#pragma once

#include <any>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/State.h"
#include "base/Log.h"
#include "engine/core/Component.h"
#include "engine/template/Fields.h"

// An event that waits until a state can take it.
struct TransitionEvent {
  std::string eventName;
  std::any data;
  int counter = -1;  // the server's, or -1 when the event carries none
};

// Moves from state to state on named events. What the current state can't take waits and is offered again
// after later transitions; a transition named "Auto" is taken by itself; a master transition leaves any
// state.
//
//   machine.Initialize();
//   machine.AddState("Roll", roll);  // each state before its transitions
//   machine.AddTransition(*roll, *move, "Rolled");
//   machine.StartStateMachine();  // enters the state that was added first
//   machine.ExecuteEvent("Rolled", 6);
class StateMachine : public Component {
 public:
  static constexpr const char* AUTO_EVENT = "Auto";

  virtual void Initialize();
  void AddState(const std::string& name, std::shared_ptr<State> state);
  void AddTransition(State& from, State& to, const std::string& eventName);
  void AddAutoTransition(State& from, State& to);
  void AddMasterTransition(State& to, const std::string& eventName);
  // Once it is the current one, every event is ignored.
  void SetEndState(State& state) { endState = &state; }

  void StartStateMachine();
  // Goes on in that state, or in the first one, from wherever it was; the state that was current isn't told.
  virtual void RestartStateMachine(State* start = nullptr);
  // May be called from within a state: the event then runs to its end before the call returns.
  virtual void ExecuteEvent(const std::string& eventName, const std::any& data = {}, int counter = -1);
  State* CurrentState() const { return curState; }
  virtual void ClearAllQueuedEvents();

  bool isDebugMode = false;  // writes each step into the log
  OPTIONAL_FIELDS(isDebugMode)

 protected:
  virtual void AddEventInQueue(TransitionEvent event);
  virtual const TransitionEvent* PeekEventFromQueue() const;
  virtual void RemoveEventFromQueue(const TransitionEvent& event);
  virtual void RemoveOldQueuedEvents(int /*counter*/) {}

  template <class... A>
  void DebugLog(fmt::format_string<A...> text, A&&... arguments) const {
    if (isDebugMode) Write(Log::Level::Info, fmt::format(text, std::forward<A>(arguments)...));
  }
  template <class... A>
  void DebugLogWarning(fmt::format_string<A...> text, A&&... arguments) const {
    if (isDebugMode) Write(Log::Level::Warning, fmt::format(text, std::forward<A>(arguments)...));
  }

 private:
  friend class State;

  void OnFrame() override;
  void Begin(State& state);
  void Enter(State& state, const std::any& data);
  void ExecuteQueuedEvent();
  void ExecuteAutoEvent();
  static void Write(Log::Level level, const std::string& message);

  State *curState = nullptr, *endState = nullptr;
  bool isInitialized = false;
  std::vector<std::shared_ptr<State>> allStates;
  std::deque<TransitionEvent> queuedEvents;
  std::map<std::string, State*> masterTransitions;
};
