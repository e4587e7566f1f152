#pragma once

#include <optional>

#include "server/GameServer.h"
#include "server/ServedFolder.h"

// The server that the game brings along. Where one for several players runs already, the game plays on that.
// Where it can't start, such as on a full disk, the game plays without a connection, and the server comes as
// soon as it can.
class OwnServer {
 public:
  OwnServer(Loop& loop, GameServer::Options options) : loop(loop), options(std::move(options)) { Start(); }

 private:
  void Start();

  Loop& loop;
  GameServer::Options options;
  std::optional<ServedFolder> folder;
  std::optional<GameServer> server;
  Loop::Timer next;
};
