#pragma once

#include "social/ReportedPlayerData.h"

// What others have complained of: `OfPlayer<Reports>()`.
struct Reports {
  ReportedPlayerData reportedPlayerData;
};
