/*
 * Takes the data folder and starts a server there unless it is taken, trying again ten seconds
 * after each failure.
 */
#include "server/OwnServer.h"

#include "base/Log.h"

void OwnServer::Start() {
  constexpr double kRetry = 10;
  folder.emplace(options.data, ServedFolder::Server::OfGame);
  if (folder->IsTaken()) return;
  try {
    server.emplace(loop, options);
  } catch (const std::exception& error) {
    Log::Error("the game plays offline, because its server can't start: {}", error.what());
    next = loop.After(kRetry, [this] { Start(); });
  }
}
