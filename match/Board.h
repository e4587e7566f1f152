#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "match/PlayerJoinedData.h"
#include "match/rules/DiceFSM.h"
#include "match/rules/Position.h"

// One seat of the match: who sits there, and what it has beside the rules. Its tokens, kills and place stand
// in the board's position, under the same number.
struct Player {
  int id = 0;
  PlayerJoinedData data;
  EquippedItem Equipped() const { return data.Equipped(); }
  DiceFSM fsm;      // its dice offline
  int64_t uts = 0;  // the server's time of what it did last
  // A computer's seat that chats: how many turns it has had, and whether it has said something about this
  // turn's six.
  int totalTurns = 0;
  bool isReceived6InCurrentTurn = false;
  // What the server gave it at the end.
  int resourceCollected = 0, chestType = -1, wonEnergies = 0, wonShield = 0, wonSBricks = 0, winCoins = 0;
  bool levelUp = false;
};

// The whole match as it stands. The rules change the position; the states of the match show what has changed.
struct Board {
  Position position;
  std::vector<Player> player;
  int SelfId = 0;          // the seat of the person at this device
  Next next = Next::Roll;  // what the rules expect now
  Move chosen;             // the move about to be played
  Played played;           // the last one
  int rolled = 0;          // the last value
  int nextTurn = -1;       // online: whom the server named
  // Online: what the local player's next roll would be with each power-up; empty when it can't have one.
  std::vector<int> powerupDice;
  int preTurn = 0;
  bool newTurn = true;  // nobody has reacted to the change of turn yet
  DiceMemory dice;

  int CurrTurn() const { return position.turn; }
  Player& InTurn() { return player[size_t(position.turn)]; }
  bool IsSelf(int seat) const { return seat == SelfId; }
  bool IsOwnTurn() const { return position.turn == SelfId; }
  Player& Own() { return player[size_t(SelfId)]; }
  Seat& OwnSeat() { return position.seats[size_t(SelfId)]; }
  Seat& SeatOf(const Player& p) { return position.seats[size_t(p.id)]; }
  const Seat& SeatOf(const Player& p) const { return position.seats[size_t(p.id)]; }
  Player* Find(const std::string& userId);
  // The seats that have a place, the first first.
  std::vector<int> PlayerResultList() const;
  bool HasWon(int seat) const { return position.seats[size_t(seat)].status == EPlayerState::WON; }
};
