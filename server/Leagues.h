#pragma once

#include "rewards/LeagueRecords.h"
#include "server/Players.h"

class GameServer;

// A player's place in the leagues.
//
// A season is a week of the server's clock with a short break at its end, always on the same day. Players of
// one badge meet in groups, which are filled up with made-up ones, and collect the bricks that they win in
// matches. A season that is over changes no more, so its ranks are worked out when somebody asks for them.
class Leagues {
 public:
  Leagues(GameServer& server, PlayerAccount& player);

  // A match has brought the player so many bricks for their place. The first ones lead into a league.
  void Count(int bricks);
  // False between two seasons, and for a player who is still too new.
  bool Join();
  bool IsIn() const { return !entries.empty(); }
  // The badge that the player wears; -1 for nobody's, before the first league.
  int BadgeNow() const;

  // The player alone, or with their whole group. Between seasons the group is shown as it has ended.
  League Tell(bool withGroup);
  RewardData Prizes() const;
  std::vector<LeagueRewards> Unclaimed();
  // Gives each of them once. Answers what the ids stand for, also when they were claimed before.
  std::vector<LeagueRewards> Claim(const std::vector<std::string>& ids);

 private:
  struct Season {
    explicit Season(int64_t now, int64_t pause);
    int64_t number, begins, ends, next;
  };
  struct Entry {
    int64_t season = 0;
    LeagueBadge badge = LeagueBadge::ELITE;
    int bucket = 0, score = 0;
    int64_t bet = 0;  // in which its prizes are counted, as it was at the player's last win
    int rank = 0;     // once it is known for good
  };
  void Read();
  void LeaveFuture();
  bool IsRunning() const;
  bool IsOver(const Entry& entry) const { return entry.season < season.number || !IsRunning(); }
  bool HasEntered() const { return IsIn() && entries[0].season == season.number; }
  const Entry* LastEnded() const;
  LeagueBadge NextBadge() const;
  std::vector<PlayerData> Group(const Entry& of) const;
  PlayerData MadeUp(const Entry& group, int diligence) const;
  PlayerData Self(const std::vector<PlayerData>& group) const;
  std::vector<LReward> PrizeOf(int rank, LeagueBadge badge, int64_t bet) const;
  std::vector<LeagueRewards> Won() const;

  GameServer& server;
  PlayerAccount& player;
  Season season;
  std::vector<Entry> entries;  // the newest first
};
