/*
 * Picks the timer values of a match by the kind of server that is selected, and shows them on a
 * label if it is a development one.
 */
#include "match/MatchPace.h"

#include <fmt/format.h>

#include "app/GameConfig.h"
#include "engine/core/Stage.h"
#include "engine/ui/Text.h"
#include "net/CBestHttpNetworkManager.h"

void MatchPace::SetGamePlayTimers() {
  auto& paces = TheConfig().start.gameplaytimers.timerValues;
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  bool isDevelopment = server && server->m_ServerType == ServerType::Development;
  size_t which = isDevelopment ? 1 : 0;
  // A development server takes entry 1, anything else entry 0. If the list has only one entry, 1 <
  // 1 fails and the default values serve.
  GamePlayTimerValues = which < paces.size() ? paces[which] : TimerValues();
  auto& pace = GamePlayTimerValues;
  if (auto label = isDevelopment ? Of<Stage>().FindObject("TurnDelayTime", Look::All) : nullptr)
    label->Get<::Text>()->Set(fmt::format("Turn Time :{} CellmoveTime : {} TurnDelayTime: {}", pace.turnTime,
                                          pace.tokenMoveTimeperCell, pace.bufferDelayTurnChange));
}
