#pragma once

#include <string>

#include "ads/analytics/AnalyticEvents.h"
#include "match/PawnStacks.h"

// What the analytics learn of online matches.
namespace MatchReports {

void GameStart();
// The local player's part in the match is over.
void GameOver();
std::string ModeStatus();
// The local player has come in first: how many tokens had the others at home?
void FirstPlace(const PawnStacks& tokens);
// The local player has left a running match.
void Exit();
// The same of one that several people play at this device.
void PassAndPlayExit();
void AutoPlayOff();
// How the match ended that the tutorial has led a newcomer to.
void NewcomersMatch(FTUE_PARAMETERS end);
// What the player does at the result.
void Result(REULT_PARAMETERS what);
// A match on this device has ended.
void OfflineResult();
// An ad has come up at that place of the match.
void Ad(ANALYTIC_EVENTS kind, const std::string& place);

}  // namespace MatchReports
