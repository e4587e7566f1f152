/*
 * Runs named events through the states' transition tables. ExecuteEvent leaves the current state,
 * enters the next, then offers it the oldest waiting event and its Auto transition; each of these
 * is again an ExecuteEvent, so one call may pass through several states. Initialize comes first,
 * then the states, then their transitions, then the start. Transitions hold plain pointers, while
 * the machine shares ownership of the states added to it.
 */
#include "app/StateMachine.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/template/Templates.h"

COMPONENT(StateMachine);

void State::Initialize(std::string name, StateMachine& machine) {
  Name = std::move(name);
  stateMachine = &machine;
  // Transitions added before AddState are lost here. The state's own Initialize runs afterwards,
  // so it may add some.
  transitions.clear();
  Initialize();
}

void State::AddTransition(State& to, const std::string& eventName) {
  bool added = transitions.emplace(eventName, &to).second;
  if (!added && stateMachine)
    stateMachine->DebugLogWarning("{} already have transition with event Name : {}", Name, eventName);
}

void State::AddAutoTransition(State& to) {
  AddTransition(to, StateMachine::AUTO_EVENT);
}

void StateMachine::Initialize() {
  // These and the master transitions are plain pointers to states that allStates may be the last
  // to own, so all are dropped together.
  curState = endState = nullptr;
  allStates.clear();
  queuedEvents.clear();
  masterTransitions.clear();
  isInitialized = true;
}

void StateMachine::AddState(const std::string& name, std::shared_ptr<State> state) {
  // Compares the object, not the name: two states may share a name.
  if (std::ranges::find(allStates, state) != allStates.end())
    return DebugLogWarning("Already Conatins this state : {}", state->Name);
  allStates.push_back(state);
  state->Initialize(name, *this);
}

void StateMachine::AddTransition(State& from, State& to, const std::string& eventName) {
  from.AddTransition(to, eventName);
}

void StateMachine::AddAutoTransition(State& from, State& to) {
  from.AddAutoTransition(to);
}

void StateMachine::AddMasterTransition(State& to, const std::string& eventName) {
  if (!masterTransitions.emplace(eventName, &to).second)
    DebugLogWarning("Already have Master transition with event Name : {}", eventName);
}

void StateMachine::StartStateMachine() {
  if (!isInitialized) return DebugLogWarning("Initialize State Machine before Start the State Machine");
  if (allStates.empty()) return DebugLogWarning("Add minium 1 State to start the State Machine");
  Begin(*allStates.front());
}

void StateMachine::RestartStateMachine(State* start) {
  // Before the state is entered, so that events it raises on entering are kept.
  queuedEvents.clear();
  if (!start && allStates.empty()) return;
  Begin(start ? *start : *allStates.front());
}

void StateMachine::Begin(State& state) {
  Enter(state, {});
  ExecuteAutoEvent();
}

void StateMachine::ExecuteEvent(const std::string& eventName, const std::any& data, int counter) {
  // Before the start and in the end state an event is dropped, not queued.
  if (!curState || curState == endState) return;
  State& from = *curState;

  // Looked up first, so a master transition wins over the state's own of the same name. Neither a
  // waiting event nor Auto is tried after it.
  if (auto master = masterTransitions.find(eventName); master != masterTransitions.end()) {
    from.Exit();
    DebugLog("On Master Transition event : {}, Switching State from {} to {}", eventName, from.Name,
             master->second->Name);
    // Emptied before entering: what the new state raises then may wait in the queue.
    ClearAllQueuedEvents();
    return Enter(*master->second, data);
  }

  auto transition = from.transitions.find(eventName);
  if (transition == from.transitions.end()) return AddEventInQueue({eventName, data, counter});
  from.Exit();
  DebugLog("On event : {}{}, Switching State from {} to {}", eventName,
           counter == -1 ? "" : fmt::format(" and Counter : {}", counter), from.Name,
           transition->second->Name);
  // Before the state is entered: what it raises lets others go on, and those would take them.
  if (counter > 0) RemoveOldQueuedEvents(counter);
  Enter(*transition->second, data);
  // Entering may have raised further events: what follows is about the state that is current by now.
  ExecuteQueuedEvent();
  ExecuteAutoEvent();
}

void StateMachine::Enter(State& state, const std::any& data) {
  curState = &state;
  state.Enter(data);
}

void StateMachine::ExecuteQueuedEvent() {
  const TransitionEvent* next = PeekEventFromQueue();
  // Only the front event is offered, which keeps their order: with B before C, C waits until B is
  // taken, even if the state could take C.
  if (!next || !curState->transitions.contains(next->eventName)) return;
  // A copy, since the removal destroys what the pointer leads to. It is removed before it runs
  // because ExecuteEvent looks into the queue again.
  TransitionEvent event = *next;
  RemoveEventFromQueue(event);
  ExecuteEvent(event.eventName, event.data);
}

void StateMachine::ExecuteAutoEvent() {
  // A chain of Auto transitions runs through within one call, so it must not close into a circle,
  // which would never end. Testing here also keeps Auto from being queued.
  if (!curState->transitions.contains(AUTO_EVENT)) return;
  DebugLog("Executing Auto Event");
  ExecuteEvent(AUTO_EVENT);
}

void StateMachine::AddEventInQueue(TransitionEvent event) {
  DebugLog("Event : {} added in queue", event.eventName);
  queuedEvents.push_back(std::move(event));
}

const TransitionEvent* StateMachine::PeekEventFromQueue() const {
  return queuedEvents.empty() ? nullptr : &queuedEvents.front();
}

void StateMachine::RemoveEventFromQueue(const TransitionEvent& event) {
  DebugLog("Executing Queued Event : {}", event.eventName);
  // Takes the front whatever event it is given, so a class whose PeekEventFromQueue picks another
  // must override this as well.
  queuedEvents.pop_front();
}

void StateMachine::ClearAllQueuedEvents() {
  queuedEvents.clear();
}

void StateMachine::OnFrame() {
  // The end state still gets its frames; only events pass it by.
  if (curState) curState->OnFrame();
}

void StateMachine::Write(Log::Level level, const std::string& message) {
  Log::Write(level, fmt::format("State Machine : {} at time : {:.3f}", message, Of<Stage>().Time()));
}
