#pragma once

#include "tests/NextSeed.h"
#include "tests/driver/Driver.h"
#include "tests/driver/Middleman.h"

// A server whose answers can be harmed on their way, and a phone that plays against it:
//
//   FarServer far;
//   Driver game(far.phone);
//   far.middleman.harm = Middleman::Harm::Late;
struct FarServer {
  explicit FarServer(bool loginRewards = false, int firstLevel = 21)
      : server(loop, {.data = data + "/server",
                      .assets = Engine::Folder() + "/assets",
                      .firstLevel = firstLevel,
                      .loginRewards = loginRewards,
                      .seed = NextSeed()}) {}
  TestFolder data;
  Loop loop{Loop::Time::Driven};
  GameServer server;
  Middleman middleman{loop, GameServer::ServersFile(data + "/server"), data + "/servers.json"};
  Start phone{.data = data + "/phone", .servers = data + "/servers.json", .loop = &loop};
};
