#pragma once

#include "engine/core/Component.h"

// Watches whether the device has a network at all, and tells when that changes.
class InternetCheck : public Component {
 public:
  Event<bool> onConnectionUpdate;

 private:
  void OnStart() override;
  void Look();
};
