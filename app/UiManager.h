#pragma once

#include "engine/core/Component.h"

// Brings back the language that the player chose, before the first screen shows a text.
class UiManager : public Component {
 private:
  void OnCreate() override;
};
