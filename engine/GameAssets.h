#pragma once

#include "engine/AssetStore.h"

// The run's asset store, `Of<GameAssets>()`, kept in its data folder. It loads pictures as `Art`.
class GameAssets : public AssetStore {
 public:
  GameAssets();
};
