#pragma once

#include "chests/ChestReveal.h"

// The server has opened a chest, however it was come by: what was in it is booked, and its reveal hands it
// over.
void RevealChest(const OpenChestResponse& opened, HandlerOf<> then = {});
// False during a match or a raid, and on the way elsewhere. What is kept as a ChestClaim is asked for once
// more at home.
bool IsRoomForReveal();

// For whoever books it otherwise: how it is revealed.
ChestReveal RevealOf(const OpenChestResponse& opened);
// The cards of items in it are the player's.
void UpadteInventoryCards(const OpenChestResponse& opened);
