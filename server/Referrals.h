#pragma once

#include "server/Players.h"

class GameServer;

// Who was invited with the first login, as it was stored then.
struct Invitation {
  static constexpr const char* kept = "invitation";
  std::string code;  // the inviter's number
  RECORD(code)
};

// The newcomer has finished a match: from now on there is something to collect for them and for who invited
// them. Nothing happens for anybody else, nor a second time.
void CountReferral(GameServer& server, PlayerAccount& newcomer);
