#pragma once

#include "rewards/DailyGoalsData.h"
#include "server/Players.h"

class GameServer;

// Every feature tells what players do, in one line: it counts for whichever of their daily goals asks for it,
// and they hear of one that is reached.
//
//   CountForGoals(call.server, call.player, GoalType::Spin);
void CountForGoals(GameServer& server, PlayerAccount& player, GoalType done, int times = 1);
