#pragma once

// The tutorial of the first building, as the city knows it.
struct BuildingTutorial {
  // Whether the player can go on; else they are told what is missing, in the tutorial in its own way.
  static bool HasConnection();
};
