#pragma once

#include <string>

#include "match/GameTypes.h"

// What the art kit calls a seat's colour.
inline std::string ArtNameOf(EColor color) {
  constexpr const char* names[] = {"red", "green", "yellow", "blue"};
  return names[int(color) & 3];
}
