#pragma once

#include "match/MatchPayloads.h"

// The undo of a roll: what the server allows and has answered. `OfPlayer<UndoState>()`.
struct UndoState {
  UndoData undoData;
  UndoInitData undoInitData;
  UndoResData undoResponce;
};
