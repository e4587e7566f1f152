#pragma once

#include "engine/core/Singleton.h"
#include "match/online/DiceReports.h"
#include "net/SocketController.h"

// What the local player asks of the server in an online match. What the server refuses means that this device
// is out of step: it asks for the whole state.
class MatchRequests : public Singleton<MatchRequests> {
 public:
  void RollDice();
  void UserAction(Move move);
  // The player is back and plays without the server's help.
  void AutoDisable();
  void Leave(SocketCallback answered);
  DiceReports reports;

 private:
  void RollDiceResponse(const std::string& answer);
  void UserActionResponse(Move move, const std::string& answer);
  void DisableAutoBot(const std::string& answer);
};
