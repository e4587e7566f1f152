#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Record.h"

// Leagues, as the server tells of them.

constexpr int kLeagueLevel = 5;  // who is below doesn't take part

// From the lowest to the highest. On the wire they go by their names.
enum class LeagueBadge { ELITE, MASTER, GRAND_MASTER, EPIC, MYTHICAL, LEGEND };
ENUM_NAMES(LeagueBadge, ELITE, MASTER, GRAND_MASTER, EPIC, MYTHICAL, LEGEND)

// What a final rank means for the next season.
enum class LeagueZones { Promote, Safe, Demote };
constexpr int kPromoted = 20, kSafe = 80;  // the last rank of each
constexpr LeagueZones ZoneOf(int rank) {
  return rank <= kPromoted ? LeagueZones::Promote : rank <= kSafe ? LeagueZones::Safe : LeagueZones::Demote;
}

struct PlayerData {
  std::string pid, pname;
  int score = 0, rank = 0;
  int image = 0;
  std::string pImg;
  int level = 0;
  int frameId = 0;
  RECORD(pid, pname, score, rank, image, pImg, level, frameId)
};

struct PrevLeagueData {
  std::string previousLeagueNumber, previousPlayerLeagueGroup, previousPlayerBucket;
  int previousLeagueRank = 0;
  RECORD(previousLeagueNumber, previousPlayerLeagueGroup, previousPlayerBucket, previousLeagueRank)
};

// The whole group, or the player alone.
struct League {
  std::vector<PlayerData> data;
  std::string nextLeagueGroup, currentLeaguegroup;  // badges; none of a player without a league
  int64_t remainingTime = 0;                        // of the season, in milliseconds
  int64_t timeLeftForNewLeague = 0;                 // below 1 once it has begun
  std::string leagueStatus;                         // a season is under way when "on" is in it
  PrevLeagueData previousLeagueData;
  RECORD(data, nextLeagueGroup, remainingTime, currentLeaguegroup, timeLeftForNewLeague, leagueStatus,
         previousLeagueData)
};
struct LeagueData {
  League data;
  RECORD(data)
};

// A reward in the table of what can be won.
struct LReward {
  std::string type;  // coins, gems, bricks or energy
  int value = 0;
  RECORD(type, value)
};
// By tiers: ranks 1 to 3, 4 to 10, 11 to 20, 21 to 80, and the rest.
struct Badge {
  std::vector<LReward> RANK_1, RANK_2, RANK_3, RANK_4, RANK_5;
  RECORD(RANK_1, RANK_2, RANK_3, RANK_4, RANK_5)
};
struct RewardData {
  Badge ELITE, MASTER, GRAND_MASTER, EPIC, MYTHICAL, LEGEND;
  RECORD(ELITE, MASTER, GRAND_MASTER, EPIC, MYTHICAL, LEGEND)
};
struct LeagueRewardData {
  RewardData data;
  RECORD(data)
};

// A reward that was won, until it is claimed by its id.
struct LeagueRewards {
  std::string rewardType;
  int value = 0;
  std::string id;
  RECORD(rewardType, value, id)
};
struct PlayerLeagueReward {
  std::string isOnline;
  std::vector<LeagueRewards> leagueRewards;
  int64_t timeStamp_uts = 0;
  RECORD(isOnline, leagueRewards, timeStamp_uts)
};
struct PlayerLeagueRewardData {
  int status = 0;
  PlayerLeagueReward data;
  RECORD(status, data)
};

struct LeagueClaim {
  std::vector<std::string> leagueRewardsArray;
  RECORD(leagueRewardsArray)
};

// The server knows what was won. What a game says of it is a courtesy, except a developer's.
struct LeagueScore {
  std::string score;
  RECORD(score)
};

namespace LeagueConstants {
inline constexpr const char* assignLeague = "/user/league/assignLeague";
inline constexpr const char* updateScore = "/user/league/updateScore";
inline constexpr const char* playerList = "/user/league/getPlayersList";
inline constexpr const char* leagueRewards = "/user/league/getRewardsInfo";
inline constexpr const char* GetPlayerLeagueDetail = "/user/league/getPlayerLeagueData";
inline constexpr const char* scoreForDebug = "/admin/league_score";
}  // namespace LeagueConstants
