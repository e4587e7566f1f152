#include "app/MatchPace.h"

#include "app/GameConfig.h"
#include "net/CBestHttpNetworkManager.h"

void MatchPace::SetGamePlayTimers() {
  auto& paces = TheConfig().start.gameplaytimers.timerValues;
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  size_t which = server && server->m_ServerType == ServerType::Development ? 1 : 0;
  GamePlayTimerValues = which < paces.size() ? paces[which] : TimerValues();
}
