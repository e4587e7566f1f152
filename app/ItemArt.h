#pragma once

#include <string>
#include <vector>

#include "match/rules/GameTypes.h"

enum class EquipmentItemType;

// How items look, by their ids. An id is a position in its kind's list, and 0 the plain thing that everybody
// has; one that is unknown, or -1 for none, looks plain as well.

// The thing itself, on cards and in chests. All kinds fill their rectangle alike.
std::string ItemArt(EquipmentItemType kind, int id);

// What an item that is newer than this version of the game looks like: keys of the asset store, the one for
// its card first. It looks plain until they are here. Of a board it is the picture behind it.
std::vector<std::string> StoredArt(EquipmentItemType kind, int id);
// And the template of what moves at such dice and frames.
std::string StoredEffect(EquipmentItemType kind, int id);

// What the art kit calls a seat's colour.
inline std::string ArtNameOf(EColor color) {
  constexpr const char* names[] = {"red", "green", "yellow", "blue"};
  return names[int(color) & 3];
}

std::string TokenArt(EColor color, int tokensId);
// A face, from 1 to 6. Ears and the like reach beyond its rectangle, unless the image has round corners.
std::string DiceArt(int diceId, int value);
// Around a player's picture; the plain one has a colour of the kit's frames.
std::string FrameArt(int frameId, const std::string& plain);
// The template of what moves at an item; empty for most.
std::string EffectOf(EquipmentItemType kind, int id);

// How a board shows one of its parts: "board/frame", "board/cell", "board/safe", or behind it "back/night"
// and "back/motif".
std::string ThemeArt(const std::string& part, int themeId);
// On the board's corners; empty for the plain one.
std::string ThemeCorner(int themeId);
