#pragma once

#include "match/MatchPayloads.h"

// The undo of a roll: what the server allows and has answered. `OfPlayer<UndoState>()`.
struct UndoState {
  bool Is_NewUndoLogic = true, Is_UndoUsed = false;
  UndoData undoData;
  UndoInitData undoInitData;
  UndoResData undoResponce;
};
