#pragma once

#include "match/MatchPayloads.h"

// The undo of a roll: what the server allows and has answered. `OfPlayer<UndoState>()`.
struct UndoState {
  UndoInitData undoInitData;
  UndoResData undoResponce;
};
