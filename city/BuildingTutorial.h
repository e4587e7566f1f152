#pragma once

// The tutorials of the bank, the police and the first building, as the city knows them.
struct BuildingTutorial {
  // Whether the player can go on; else they are told what is missing, in a tutorial in its own way.
  static bool HasConnection();
};
