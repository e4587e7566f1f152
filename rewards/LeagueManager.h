#pragma once

#include "app/SinceTold.h"
#include "engine/core/Singleton.h"
#include "net/Currencies.h"
#include "rewards/LeagueRecords.h"

struct Money;

// What the server told last of the player's league: `OfPlayer<PlayersLeague>()`.
struct PlayersLeague {
  bool LeagueAssigned = false;     // the player is in one
  LeagueData Data, Pdata;          // the group, and the player alone
  LeagueRewardData RData;          // what can be won
  PlayerLeagueRewardData PLRData;  // what was won and not claimed yet
  bool isClaimOpen = false;        // it was claimed, but no answer has come
  SinceTold sinceTold;             // the countdowns of Pdata

  bool IsKnown() const { return sinceTold.HasBegun(); }
  bool LeagueUnderWay() const { return Pdata.data.leagueStatus.find("on") != std::string::npos; }
  // Seconds until the season ends, or the next one begins.
  int64_t Left() const;
};

// Asks the server about leagues. What the player wins there the server counts by itself.
class LeagueManager : public WholeRun<LeagueManager> {
 public:
  void UpdateLeagueScore(int score);
  void AssignLeague(int score);
  void FetchPlayerLeagueDetails();
  void FetchLeaguePlayerList();
  void FetchLeagueRewards();

  // Asks what waits to be claimed, and then for everything else.
  void GetPlayerLeagueReward();
  // The same, as soon as the countdown that the player sees is over and until a new one has begun.
  void GoOnWhenOver();
  // Claims all of it at once. `done` hears what was granted, which the purse holds as kHeld, or nothing when
  // the server has refused or didn't answer.
  void ClaimPlayerLeagueReward(HandlerOf<const Money&> done);
  static constexpr const char* kHeld = "league";

  // For developers, who don't have to play for it.
  void UpdateLeagueScore_100() { ScoreForDebug(100); }
  void AssignMe() { ScoreForDebug(5123); }

  // The group, the player or the rewards are known anew.
  Event<> onChange;

 private:
  void OnStart() override;
  // A match has brought these bricks: looks where that leads.
  void OnMatchWon(int bricks);
  void OnGetPlayerLegueReward(const std::string& answer);
  void TakeDetails();
  void ScoreForDebug(int score);

  double asksAgainAt = 0;
};

// The picture and the name (a text id) of a badge, by its name on the wire.
std::string ArtOfBadge(const std::string& badge);
std::string TermOfBadge(const std::string& badge);
// The bar behind a rank, by what that rank means for the next season.
const char* ArtOfRank(int rank);
