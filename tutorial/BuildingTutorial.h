#pragma once

#include "ads/analytics/AnalyticEvents.h"

// The tutorial of the first building, as the city knows it.
struct BuildingTutorial {
  // Whether the player can go on; else they are told what is missing, in the tutorial in its own way.
  static bool HasConnection();
  // They have taken this step of it.
  static void Passed(FTUE_PARAMETERS step);
};
