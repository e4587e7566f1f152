#pragma once

#include "city/raid/RaidRecords.h"

// Raids on this player and by them, as the server answered last: `OfPlayer<Raids>()`.
struct Raids {
  RaidOpponentData raidOpponentData;  // whom the server has chosen for the next one
  UserRaidData userRaidData;          // the one under way
  RaidRevengeList revenges;           // whom the player may go to instead
  Raid_Log RaidData;
  CLastRaidSummaryData lastRaid;  // the last one on this player, until it was seen
  bool isRaiding = false;         // one is being asked for
  bool isCalledOff = false;       // and isn't wanted any more
};
