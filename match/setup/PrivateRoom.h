#pragma once

#include "match/PlayerJoinedData.h"

// The friends' room that the player has opened or entered: `OfPlayer<PrivateRoom>()`.
struct PrivateRoom {
  PlayerJoinedData PWFOwnerData;
  // Whom the player wants to invite into the room that they open next: a friend's id, and 1 for one of the
  // game or 2 for one of Facebook.
  std::string receiverId;
  int InviteType = 0;
};
