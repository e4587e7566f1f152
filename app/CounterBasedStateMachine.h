#pragma once

#include "app/StateMachine.h"

// A machine that a server drives. Its events carry the server's counter: waiting ones are taken in that
// order, those older than the one just taken are dropped, and when three or more wait, the owner is asked to
// synchronise with the server. An event without a counter that the current state can't take is dropped.
class CounterBasedStateMachine : public StateMachine {
 public:
  void Initialize() override;
  void ExecuteEvent(const std::string& eventName, const std::any& data = {}, int counter = -1) override;
  void ClearAllQueuedEvents() override;
  // Of the last event that had one.
  int LastCounter() const { return lastCounter; }
  // An event of that counter, or one before it, still waits.
  bool IsBehind(int counter) const { return !sortedEvents.empty() && sortedEvents.begin()->first <= counter; }

  std::function<void()> onSyncCounter;

 protected:
  void AddEventInQueue(TransitionEvent event) override;
  const TransitionEvent* PeekEventFromQueue() const override;
  void RemoveEventFromQueue(const TransitionEvent& event) override;
  void RemoveOldQueuedEvents(int counter) override;

 private:
  void UpdateLastCounter(int counter);
  Routine DelayedOnSyncCounter();
  bool isRunningDelayedOnSyncCounter() const { return delayedSync.IsRunning(); }

  std::map<int, TransitionEvent> sortedEvents;  // by counter; the first of a counter stays
  int lastCounter = 0;
  Routine delayedSync;
};
