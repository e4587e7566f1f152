#pragma once

#include "engine/StoredValue.h"
#include "net/EquippedItem.h"

// How matches look that are passed from hand to hand. Every look is free there; they are named by the ids of
// the catalogue's items: `Of<LocalLook>()`.
struct LocalLook {
  StoredValue<int> themeIndex{"pnp_theme"}, tokenTypeIndex{"pnp_tokens"}, DiceTypeIndex{"pnp_dice"};
  StoredValue<int> playerFrameIndex{"pnp_frame"};  // of the player's own seat
};

// What the board of the match shows: what was chosen for it, or what the player wears.
EquippedItem LookOfMatch();
