#pragma once

#include <string>

#include "engine/Geometry.h"
#include "match/GameTypes.h"

// How equipped tokens and dice look, by the items' ids. One without a look of its own shows the plain one.
std::string TokenArt(EColor color, int tokensId);
Color DiceTone(int diceId);
// Around the picture: in the seat's colour without one.
std::string FrameArt(EColor color, int frameId);

// The colours of a board theme; all are white without one.
struct BoardTones {
  Color sky, frame, cell;
};
BoardTones ThemeTone(int themeId);
