#pragma once

#include <string>
#include <vector>

#include "net/EquippedItem.h"
#include "social/FriendRecords.h"

// The players with the most stars.
namespace Leaderboard {

struct LeaderboardDataRoot {
  std::string userId;
  std::string score;
  int rank = 0;
  std::string name;
  int stars = 0;
  int image = 0;
  std::string pImg;
  std::string _userId;
  std::string isOnline;
  EquippedItem equippedItem;
  RECORD(userId, score, rank, name, stars, image, pImg, _userId, isOnline, equippedItem)
};

struct Data {
  std::vector<LeaderboardDataRoot> globalLBList, friendLBList;
  RECORD(globalLBList, friendLBList)
};

// Answers both requests; the list that wasn't asked for is empty.
struct LeaderboardList {
  Data data;
  RECORD(data)
};

struct FriendSuggestionData {
  std::vector<Request> data;
  RECORD(data)
};

}  // namespace Leaderboard
