#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Operation.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class FieldReader;
class SceneObject;

// What an object in a scene can do and be. Features derive from it and override the callbacks they need.
class Component : public Entity {
 public:
  SceneObject& Object() const { return *object; }
  std::string Description() const override;

  // One that isn't enabled gets no frames; its object stays as it is.
  void SetEnabled(bool enabled);
  bool IsEnabled() const { return enabled; }
  // Enabled, and its object is shown with all its parents.
  bool IsActive() const;

  // Takes over the routine: it ends when this component is hidden.
  Routine Run(Routine routine);
  void StopRoutines();

  // Calls the operation after that many seconds of game time, even if the object is hidden by then. It dies
  // with the component and is cancelled by naming the operation.
  template <class T, class R, class... A, class... B>
  void CallLater(double seconds, R (T::*operation)(A...), B... arguments) {
    Schedule(seconds, 0, operation,
             [this, operation, arguments...] { (static_cast<T*>(this)->*operation)(arguments...); });
  }
  template <class T, class R>
  void CallEvery(double first, double interval, R (T::*operation)()) {
    Schedule(first, interval, operation, [this, operation] { (static_cast<T*>(this)->*operation)(); });
  }
  void CancelCalls(Operation operation);
  void CancelCalls();
  bool IsCallDue(Operation operation) const;

  // Shorthand for another component on the same object.
  template <class T>
  T* Get() const;

 protected:
  // Once, when the object first becomes active in its scene.
  virtual void OnCreate() {}
  // Whenever it is shown or hidden, by itself or with a parent.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  // Once, before its first frame.
  virtual void OnStart() {}
  virtual void OnFrame() {}
  // 30 times a second, for what moves by itself for ever: glows, water, walkers. See `Stage::IsBeat`.
  virtual void OnBeat() {}
  virtual void OnLateFrame() {}
  virtual void OnDestroy() {}
  // What happens to the whole app.
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnFocus(bool /*focused*/) {}
  virtual void OnQuit() {}

  // Take over what the template says; written by TEMPLATE_FIELDS and OPTIONAL_FIELDS.
  virtual void ReadFields(FieldReader&) {}
  virtual void ReadOptionalFields(FieldReader&) {}

 private:
  friend class SceneObject;
  friend class Stage;
  friend class Routines;
  friend class Templates;

  void Schedule(double seconds, double interval, Operation operation, std::function<void()> call);

  SceneObject* object = nullptr;
  bool enabled = true, created = false, awake = false, started = false, hasFrames = false;
  std::vector<std::shared_ptr<Routine::State>> routines;
};
