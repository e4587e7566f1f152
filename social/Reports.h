#pragma once

#include <set>
#include <string>

#include "social/ReportRecords.h"

// Complaints: `OfPlayer<Reports>()`.
struct Reports {
  ReportedPlayerData reportedPlayerData;  // what others have complained of
  std::set<std::string> reported;         // of whom the player has complained lately, by user id
};
