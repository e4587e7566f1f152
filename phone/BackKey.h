#pragma once

#include "engine/core/Component.h"

// A page that lies over everything has the back key to itself, as long as it stands.
class BackKey {
 public:
  BackKey();
  void KeepFor(Component& page, std::function<void()> pressed);

 private:
  Ref<Component> page;
  std::function<void()> pressed;
};
