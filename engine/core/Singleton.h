#pragma once

#include "engine/core/Component.h"
#include "engine/core/Run.h"
#include "engine/core/SceneObject.h"

template <class T>
struct SharedInstance {
  Ref<T> instance;
};

// A component of which only one may exist in its scene: the first becomes the shared instance, a later one is
// destroyed at once, with its whole object. Set-up goes in OnInstance, which is called only for the shared
// instance.
template <class T>
class Singleton : public Component {
 public:
  // Empty when there is none; using it then throws.
  static const Ref<T>& Instance() { return Of<SharedInstance<T>>().instance; }

 protected:
  virtual void OnInstance() {}

 private:
  virtual void BecomeInstance() { OnInstance(); }
  virtual void GiveWay() { Object().DestroyNow(); }

  void OnCreate() final {
    auto& shared = Of<SharedInstance<T>>().instance;
    if (shared && shared != static_cast<T*>(this)) return GiveWay();
    shared = static_cast<T*>(this);
    BecomeInstance();
  }
};

// The same for a service of the whole run: its object survives every change of scene, and a later one is
// destroyed at the end of the frame.
template <class T>
class WholeRun : public Singleton<T> {
  void BecomeInstance() final {
    this->Object().KeepAcrossScenes();
    this->OnInstance();
  }
  void GiveWay() final {
    this->SetEnabled(false);
    this->Object().Destroy();
  }
};
