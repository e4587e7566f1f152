/*
 * Holds waiting events in a map by the server's counter, so the lowest comes out first in whatever
 * order they arrived. Its queue methods override those of StateMachine, and ExecuteEvent notes the
 * counter before the base class handles the event.
 */
#include "app/CounterBasedStateMachine.h"

#include "engine/template/Templates.h"

COMPONENT(CounterBasedStateMachine);

namespace {

constexpr size_t kTooManyWaiting = 3;

}  // namespace

void CounterBasedStateMachine::Initialize() {
  StateMachine::Initialize();
  sortedEvents.clear();
}

void CounterBasedStateMachine::ExecuteEvent(const std::string& eventName, const std::any& data, int counter) {
  UpdateLastCounter(counter);
  StateMachine::ExecuteEvent(eventName, data, counter);
}

// -1 stands for no counter. A gap is only logged: after 5, an 8 makes lastCounter 8.
void CounterBasedStateMachine::UpdateLastCounter(int counter) {
  if (counter == -1) return;
  if (counter != lastCounter + 1)
    DebugLog("Counter is switched from {} to {} directly.", lastCounter, counter);
  lastCounter = counter;
}

void CounterBasedStateMachine::AddEventInQueue(TransitionEvent event) {
  if (event.counter < 0) return;
  DebugLog("Event : {} with Counter : {} added in Queued events", event.eventName, event.counter);
  sortedEvents.emplace(event.counter, std::move(event));
  // From the third waiting counter on, each further event asks for a synchronisation, unless one
  // is already on its way.
  if (sortedEvents.size() >= kTooManyWaiting && !isRunningDelayedOnSyncCounter())
    delayedSync = DelayedOnSyncCounter();
}

Routine CounterBasedStateMachine::DelayedOnSyncCounter() {
  co_await NextFrame();
  DebugLogWarning("Running Sync Counter as game is running behind from server");
  if (onSyncCounter) onSyncCounter();
}

const TransitionEvent* CounterBasedStateMachine::PeekEventFromQueue() const {
  return sortedEvents.empty() ? nullptr : &sortedEvents.begin()->second;
}

// Pass what PeekEventFromQueue returned: the first entry is erased whichever event is given. The
// log comes first, as the event may be that very entry.
void CounterBasedStateMachine::RemoveEventFromQueue(const TransitionEvent& event) {
  DebugLog("Executing Queued Event : {} with Counter : {}, which was added in queue", event.eventName,
           event.counter);
  sortedEvents.erase(sortedEvents.begin());
}

// Strictly older ones go: with 4, 5 and 7 waiting, counter 5 removes only 4.
void CounterBasedStateMachine::RemoveOldQueuedEvents(int counter) {
  while (!sortedEvents.empty() && sortedEvents.begin()->first < counter) {
    DebugLog("Removed Old Queued Event : {} with Counter : {} as current counter is {}",
             sortedEvents.begin()->second.eventName, sortedEvents.begin()->first, counter);
    sortedEvents.erase(sortedEvents.begin());
  }
  DebugLog("Finished Removing Old Queued Event.");
}

void CounterBasedStateMachine::ClearAllQueuedEvents() {
  if (!sortedEvents.empty()) DebugLog("Forcefully Cleared all Queued events");
  sortedEvents.clear();
}
