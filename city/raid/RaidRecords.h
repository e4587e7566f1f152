#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "net/EquippedItem.h"

// --- Raids that others made on this player ---

struct UserProfile {
  std::string _id = "NA";
  std::string name = "NA";
  int image = -1;
  std::string pImg;
  int level = -1;
  EquippedItem equippedItem;
  RECORD(_id, name, image, pImg, level, equippedItem)
};

struct UserRaidLog {
  std::string _id = "NA";
  bool isRaidWin = false;  // the raider took coins
  std::string createdAt = "NA";
  int64_t raidTime = 0;        // the server's milliseconds
  std::string _userId = "NA";  // the raider
  std::string _raidUserId = "NA";
  int raidCoins = -1;
  UserProfile userProfile;
  RECORD(_id, isRaidWin, createdAt, raidTime, _userId, _raidUserId, raidCoins, userProfile)
};

struct UserRaidLogData {
  std::vector<UserRaidLog> userRaidLogs;
  RECORD(userRaidLogs)
};

// Answers GET "/user/meta_game/raid_logs".
struct Raid_Log {
  UserRaidLogData data;
  RECORD(data)
};

struct CRaidUserProfile {
  std::string image;
  std::string pImg;
  int level = 0;
  std::string name;
  RECORD(image, pImg, level, name)
};

struct CRaidData {
  CRaidUserProfile userProfile;
  CRaidUserProfile raidUserProfile;
  bool isRaidWin = false;
  std::string createdAt;
  int64_t raidTime = 0;
  std::string _id;
  std::string _userId;
  std::string _raidUserId;
  int raidCoins = 0;
  RECORD(userProfile, raidUserProfile, isRaidWin, createdAt, raidTime, _id, _userId, _raidUserId, raidCoins)
};

// Answers GET "/user/meta_game/last_raid_summary".
struct CLastRaidSummaryData {
  std::optional<CRaidData> data;
  RECORD(data)
};

// Body of POST "/user/meta_game/read_raid_summary".
struct CReadRaidSummaryData {
  std::string raidId;
  RECORD(raidId)
};

// --- The raid that this player makes ---

// Whom the server chose.
struct RaidOpponentProfile {
  std::string _id;
  std::string name;
  int image = -1;
  std::string pImg;
  int level = -1;
  int bankBalance = -1;
  EquippedItem equippedItem;
  RECORD(_id, name, image, pImg, level, bankBalance, equippedItem)
};

// Answers GET "/user/meta_game/raid_fetch".
struct RaidOpponentData {
  std::optional<RaidOpponentProfile> data;
  RECORD(data)
};

struct RaidUserProfile {
  std::string _id = "NA";
  std::string name = "NA";
  std::string facebookId;
  int image = -1;
  std::string pImg;
  int level = -1;
  int balance = 0;
  int isRandom = -1;
  EquippedItem equippedItem;
  RECORD(_id, name, facebookId, image, pImg, level, balance, isRandom, equippedItem)
};

struct RaidData {
  int raidCoins = -1;
  RaidUserProfile raidUserProfile;
  bool isRaidWin = false;
  int raidType = 0;
  int isRandom = 1;  // anything but 1 is a revenge
  EquippedItem equippedItem;
  RECORD(raidCoins, raidUserProfile, isRaidWin, raidType, isRandom, equippedItem)
};

// The target, and once it was raided the outcome.
struct UserRaidData {
  RaidData data;
  RECORD(data)
};

// One row of the revenge list.
struct RaidRevengeUserProfile {
  int image = -1;
  std::string pImg;
  int level = -1;
  std::string name;
  EquippedItem equippedItem;
  RECORD(image, pImg, level, name, equippedItem)
};

struct RaidRevengeData {
  std::string _id;
  int isRevenge = -1;
  int isRandom = -1;  // 1 for somebody who is raided like a chance opponent
  RaidRevengeUserProfile userProfile;
  int bankBalance = -1;
  RECORD(_id, isRevenge, isRandom, userProfile, bankBalance)
};

// Answers GET "/user/meta_game/revengable_raid_logs".
struct RaidRevengeList {
  std::vector<RaidRevengeData> data;
  RECORD(data)
};

// Answers PUT "/user/meta_game/launch_raid" and ".../raid_revenge".
struct RaidLauchData {
  int raidCoins = 0;
  UserProfile userProfile;
  bool isRaidWin = false;
  int raidType = 0;
  int revengeCount = 0;
  RECORD(raidCoins, userProfile, isRaidWin, raidType, revengeCount)
};

struct RaidLauchResponce {
  RaidLauchData data;
  RECORD(data)
};

// Bodies of those two.
struct RaidLaunch {
  std::string _raidId;
  RECORD(_raidId)
};
struct RaidRevenge {
  std::string revengeId;
  RECORD(revengeId)
};
