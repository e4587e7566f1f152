#pragma once

#include "engine/core/Component.h"

// Says for a moment that the board was set right.
class GameSyncScreen : public Component {
 private:
  void OnEnable() override;
  Routine Close();
};
