#pragma once

#include "engine/core/Operation.h"
#include "match/TablePayloads.h"

// The way back to a table at which the server still keeps a seat for the player: `OfPlayer<WayBack>()`. How
// it looks, the question as well as the waiting, is the lobby's affair.
class WayBack {
 public:
  // Whether there is anything to go back to.
  static bool IsOpen(const RoomTableId& table);
  // Before another match is chosen at home: asks the server whether the player still has a table. Whoever
  // isn't free is asked about that one, or told what went wrong.
  static void Check(HandlerOf<bool> isFree);
  // Asks the player, who wants to play; one popup for a table, however many ask.
  void Ask(const RoomTableId& table);
  // By itself: not again for a table about which the player was asked already.
  void Offer(const RoomTableId& table);
  RoomTableId asked;  // about this one, last
  // The table that the player has left without a connection, and how it stood: nobody wants to go back there,
  // though the server may still keep the seat. A room in which a match has begun since has taken their coins.
  std::string left;
  ELUDO_GAME_STATUS leftAs = ELUDO_GAME_STATUS::WAITING;
  bool HasLeft(const RoomTableId& table) const { return table.tableId == left && table.gameStatus == leftAs; }

  // From the menu: how the table stands is asked until its board can open, or it turns out to be gone.
  static void Go();
  static bool IsGoing();
};
