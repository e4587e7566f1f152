#pragma once

#include <string>

#include "engine/Geometry.h"
#include "match/GameTypes.h"

enum class EquipmentItemType;

// How items look, by their ids. An id is a position in its kind's list, and 0 the plain thing that everybody
// has; one that is unknown, or -1 for none, looks plain as well.

// The thing itself, on cards and in chests. All kinds fill their rectangle alike.
std::string ItemArt(EquipmentItemType kind, int id);

std::string TokenArt(EColor color, int tokensId);
Color DiceTone(int diceId);
// Around the picture: the plain one has the seat's colour.
std::string FrameArt(EColor color, int frameId);

// The colours of a board theme; all are white for the plain one.
struct BoardTones {
  Color sky, frame, cell;
};
BoardTones ThemeTone(int themeId);
