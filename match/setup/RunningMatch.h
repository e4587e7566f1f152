#pragma once

#include <string>

#include "match/TablePayloads.h"

// The table that the server still has for the player, who has closed the game meanwhile or lost the
// connection: `OfPlayer<RunningMatch>()`.
struct RunningMatch {
  CheckResumeGame roomTableId;  // as the server answered last
  bool isRunningGame = false;   // the player can go back to it
  bool isLastGame = false;      // it has ended for them, and they haven't seen how

  void Take(const CheckResumeGame& answer);

 private:
  std::string told;  // the table whose result was told last: one that goes on for others is told once
};
