#pragma once

#include <string>
#include <vector>

#include "app/GameConfig.h"
#include "items/ItemRecords.h"
#include "tests/server/Phone.h"

// How somebody plays.
struct Habit {
  std::string name;
  int everyDays = 1;  // they play
  int looks = 1;      // into the game on such a day
  int matches = 1;    // at each look
  bool hasTimeForVideos = true;
  std::vector<std::string> buysEachWeek;  // for money
};

// Somebody who plays for weeks, and whose phone asks for whatever the game offers them. What was offered
// can't be refused: that fails the test.
class Resident : public Phone {
 public:
  Resident(ServerTest& test, Habit habit);

  // One look into the game: all that it offers, with some matches.
  void Look();
  // Its two ends.
  void Enter();
  void Leave();

  template <IsRecord T>
  T See(const std::string& path) {
    return FromJson<T>(Offered("GET", path, {}));
  }
  template <IsRecord T, IsRecord Body>
  T Post(const std::string& path, const Body& body) {
    return FromJson<T>(Offered("POST", path, ToTree(body)));
  }
  template <IsRecord Body>
  void Post(const std::string& path, const Body& body) {
    Offered("POST", path, ToTree(body));
  }
  void Put(const std::string& path, const Json& body = {}) { Offered("PUT", path, body); }
  Json Offered(const std::string& method, const std::string& path, const Json& body);
  void Wait(double seconds) { test.loop.Advance(seconds); }

  const Habit habit;
  GameConfig config;
  EquipmentData catalogue;
  std::string id, playerId;
  const Resident* invitedBy = nullptr;     // into the game
  int played = 0, won = 0, wonBricks = 0;  // as the results have told

 private:
  void DoAllThereIs();

  ServerTest& test;
  int64_t week = 0;  // of the look before
};

// What players do in a look, room by room. Each takes all that is offered there now.
void TakeGifts(Resident& who);
void CollectGoals(Resident& who);
void LookAfterCity(Resident& who);
void OpenChests(Resident& who);
void UseItems(Resident& who);
void GoShopping(Resident& who, bool isNewWeek);
void PlayMatch(Resident& who);
void PlayWithFriend(Resident& host, Resident& guest);
void BecomeFriends(Resident& one, Resident& other);
