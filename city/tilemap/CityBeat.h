#pragma once

#include "engine/core/Stage.h"

// All that moves by itself in a city does so on this one beat, fifteen times a second: the screen is then
// drawn anew once for all of it.
struct CityBeat {
  static constexpr int kEvery = 2;                  // beats of the stage
  static constexpr double kSeconds = kEvery / 30.;  // from one to the next
  static bool IsNow() { return Of<Stage>().IsBeat(kEvery); }
};

// The pictures of things in the asset store reach so many pixels below their foot.
constexpr float kBelowFoot = 80;
