#include "server/GameServer.h"

// The match tables: who sits where, and every roll and move.

namespace {

Json NoTable(Call&) {
  return {};
}

Json NoTables(Call& call) {
  if (call.server.configuration.IsOn(POPUPORDER::UnderMaintenance))
    throw Refusal("the servers are being worked on", 503);
  throw Refusal("no table can be opened yet");
}

}  // namespace

Feature TableFeature(GameServer&) {
  using enum ESocketCallType;
  return {{},
          {
              {RunningGame, NoTable},
              {TableInit, NoTables},
              {CreateRoom, NoTables},
              {JoinRoom, NoTables},
              {Rematch, NoTables},
          },
          {}};
}
