#pragma once

#include "engine/core/Component.h"

// Tells for a moment that the board has been set right after the server.
class GameSyncScreen : public Component {
 private:
  void OnEnable() override;
  void Close();
};
