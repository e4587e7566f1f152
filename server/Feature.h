#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "net/ESocketCallType.h"
#include "net/NetworkConstant.h"
#include "server/Players.h"
#include "server/Sessions.h"

class GameServer;

// One request or event, as a handler sees it. Who asks is known by the session's token and by nothing in the
// body.
struct Call {
  GameServer& server;
  Json body;
  std::vector<std::string> places;  // what stood for {0} and {1} of the path
  PlayerAccount player;             // without an id for a stranger
  Session session;
  std::string newToken;  // a login's answer to the client
  std::string peer;      // the address that it came from
  std::string number;    // of the request: asked again with the same one, it is answered as before

  template <IsRecord T>
  T Body() const {
    return FromJson<T>(body);
  }
};

// Thrown by a handler to refuse a call; then nothing that it changed is kept.
struct Refusal {
  static constexpr int kOutdated = 409;  // what the player saw is no longer so
  explicit Refusal(const std::string& why, int status = 400)
      : status(status), data(Json::MakeObject({{"message", why}})) {}
  Refusal(int status, Json data) : status(status), data(std::move(data)) {}
  int status;
  Json data;
};

// Returns what goes under "data" in the reply.
using CallHandler = std::function<Json(Call&)>;

enum class Asker {
  Player,     // whoever has a session and isn't blocked
  Blocked,    // also a blocked player, or a deleted one
  Anyone,     // also without a session
  Developer,  // only while the server runs for developers
};

// What one feature answers, and whom it wants to know of.
struct Feature {
  struct Request {
    const char* method;
    const char* path;
    CallHandler handler;
    Asker asker = Asker::Player;
  };
  struct Event {
    ESocketCallType event;
    CallHandler handler;
  };
  std::vector<Request> requests;
  std::vector<Event> events;
  // A player's first connection came, or the last one went.
  std::function<void(const std::string& player, bool isOnline)> onPresence;
  // The handlers of its events begin their transactions themselves: what it keeps in memory has to go back
  // with them.
  bool beginsTransactions = false;
};

// All features; each has a file named after it, except the goals, in DailyGoals.cpp. One that keeps something
// in memory keeps it in its handlers.
Feature AccountFeature(GameServer& server);
Feature ProfileFeature(GameServer& server);
Feature TableFeature(GameServer& server);
Feature CityFeature(GameServer& server);
Feature RewardFeature(GameServer& server);
Feature SpinFeature(GameServer& server);
Feature GoalFeature(GameServer& server);
Feature LeagueFeature(GameServer& server);
Feature VideoFeature(GameServer& server);
Feature GiftFeature(GameServer& server);
Feature FriendFeature(GameServer& server);
Feature FriendChatFeature(GameServer& server);
Feature StarBoardFeature(GameServer& server);
Feature ReferralFeature(GameServer& server);
Feature SupportFeature(GameServer& server);
Feature ChestFeature(GameServer& server);
Feature ItemFeature(GameServer& server);
Feature StoreFeature(GameServer& server);
Feature TreasureFeature(GameServer& server);
