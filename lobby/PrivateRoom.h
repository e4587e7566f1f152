#pragma once

#include "match/PlayerJoinedData.h"

// The friends' room that the player has opened or entered: `OfPlayer<PrivateRoom>()`.
struct PrivateRoom {
  PlayerJoinedData PWFOwnerData;
  int creatOrJoinRoomIndex = 0;  // which panel its screen opens on: to create one, or to join one
};
