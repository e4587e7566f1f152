#pragma once

#include <optional>
#include <string>

#include "app/LanguageType.h"
#include "engine/Engine.h"

// The whole game as the player's machine runs it: the engine, the scenes by their numbers, and the first of
// them.
class Game {
 public:
  struct Options {
    Engine::Options engine;
    std::string servers;  // a file of servers to play against, instead of the game's own server
    bool start = true;    // with the splash; else with the services alone
    std::optional<LanguageType> language;  // chosen from now on, instead of the player's own choice
  };
  Game(Loop& loop, const Options& options);

  // Shows one scene or template alone, as it comes in; false when there is none of this name.
  bool Open(const std::string& name);

  Engine engine;
};
