#pragma once

#include "city/raid/RaidRecords.h"

class City;

// The raids that a player makes. The server chooses whom: real players first, else somebody it makes up.
namespace Raids {

RaidOpponentProfile Offer(City& own);
// At least two, so that there is always somebody to choose.
std::vector<RaidRevengeData> Avengeable(City& own);
// Only whom the player was offered. An energy, and a star either way. Whoever asks again, since the answer
// was lost on its way, hears it once more.
RaidLauchData Launch(City& own, const std::string& target);
RaidLauchData Revenge(City& own, const std::string& raid);

}  // namespace Raids
