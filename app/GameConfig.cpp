/*
 * Gives access by reference to the one GameConfig that the run keeps.
 */
#include "app/GameConfig.h"

#include "engine/core/Run.h"

const GameConfig& TheConfig() {
  return Of<GameConfig>();
}
