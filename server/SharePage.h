#pragma once

#include <string>

#include "base/HttpServer.h"

class GameServer;

// The page behind a link that somebody has shared: who invites, and the way into the game.
class SharePage {
 public:
  static constexpr const char* path = "/misc/fbshare/";  // and the player's id
  static HttpServer::Reply Of(GameServer& server, const std::string& player);
};
