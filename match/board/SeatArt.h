#pragma once

#include <string>

#include "engine/Geometry.h"
#include "match/GameTypes.h"

// What the art kit calls a seat's colour, and its tone.
inline std::string ArtNameOf(EColor color) {
  constexpr const char* names[] = {"red", "green", "yellow", "blue"};
  return names[int(color) & 3];
}
inline Color ToneOf(EColor color) {
  constexpr uint32_t tones[] = {0xE5322D, 0x25A83C, 0xFFBC12, 0x1F7FE8};
  return Color::Hex(tones[int(color) & 3]);
}
