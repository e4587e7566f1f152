/*
 * Connects a component to its scene object and to the run's Stage and Routines, which hold the
 * waiting calls and routines. A timed call is an entry in the stage's list with its target and
 * operation, so cancelling or asking for one searches that list.
 */
#include "engine/core/Component.h"

#include <cxxabi.h>

#include <memory>

#include "engine/core/Run.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Stage.h"

std::string Component::Description() const {
  int status = 0;
  std::unique_ptr<char, void (*)(void*)> type(
      abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, &status), free);
  return (object ? object->Path() + ":" : "") + (type ? type.get() : typeid(*this).name());
}

bool Component::IsActive() const {
  return enabled && object && object->IsActive();
}

void Component::SetEnabled(bool on) {
  if (enabled == on) return;
  enabled = on;
  // While the object is hidden only the flag changes; Wake reads it when the object is shown.
  if (!object || !object->IsActive()) return;
  // Only the notices are sent: disabling by itself leaves the component's routines running, unlike
  // hiding, which stops them.
  if (on)
    object->Wake(*this);
  else
    object->Rest(*this);
  object->Changed();
}

Routine Component::Run(Routine routine) {
  if (routine.state) Of<Routines>().GiveTo(routine.state, this);
  return routine;
}

void Component::StopRoutines() {
  Of<Routines>().StopAll(*this);
}

void Component::Schedule(double seconds, double interval, Operation operation, std::function<void()> call) {
  auto& stage = Of<Stage>();
  stage.calls.push_back({stage.Time() + seconds, interval, this, operation, std::move(call)});
}

void Component::CancelCalls(Operation operation) {
  std::erase_if(Of<Stage>().calls, [&](auto& c) { return c.target == this && c.operation == operation; });
}

void Component::CancelCalls() {
  std::erase_if(Of<Stage>().calls, [&](auto& c) { return c.target == this; });
}

bool Component::IsCallDue(Operation operation) const {
  for (auto& c : Of<Stage>().calls)
    if (c.target == this && c.operation == operation) return true;
  return false;
}
