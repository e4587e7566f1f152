/*
 * Picks the timers of a match from the start configuration by whether the selected server is a
 * development one.
 */
#include "app/MatchPace.h"

#include "app/GameConfig.h"
#include "net/CBestHttpNetworkManager.h"

void MatchPace::SetGamePlayTimers() {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  // Without a selected server this is false.
  bool isDevelopment = server && server->m_ServerType == ServerType::Development;
  GamePlayTimerValues = TheConfig().start.gameplaytimers.Pace(isDevelopment);
}
