#pragma once

#include "lobby/TablePayloads.h"

// The last step before every match, whatever kind it is.
class MenuController {
 public:
  // A match on the server begins: the board is open already.
  static void PlayClicked(const StartGameData& start);
  // A match on this device: opens the board.
  static void PlayClicked();
  // Puts the server's tokens at their places on the board. Two players sit opposite each other, with empty
  // corners between them.
  static void AddPawnStacksData(const PawnStacks& stacks);
};
