#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"
#include "net/SocketReply.h"

// Playing again at the same table, once its match is over.

// Body of Rematch; 100 stands for not set.
struct RematchData {
  std::string tableId = "NA";
  int mode = 100;
  int lobbyId = 100;
  std::string privateCode = "NA";
  int botcount = 0;
  RECORD(tableId, mode, lobbyId, privateCode, botcount)
};

struct RematchResponceData {
  bool isEnoughCoins = false;
  int64_t timeStamp_uts = 0;
  RECORD(isEnoughCoins, timeStamp_uts)
};

// What somebody at the table has said to another match.
enum class RematchNotice { NONE, ASKED = 2, NO_ANSWER = 3, TOO_POOR = 7, LEFT = 8 };

// Push RematchNotification.
struct RematchRequestData {
  std::string sender = "NA";
  int type = 100;  // a RematchNotice, or one added since
  int index = 100;
  RECORD(sender, type, index)
};

// Answers RematchPlayStatus.
struct RematchPlayerData {
  struct RPlayer {
    std::string sender;
    int type = -1;
    RECORD(sender, type)
  };
  std::vector<RPlayer> players;
  std::string timeStamp_uts;
  RECORD(players, timeStamp_uts)
};
