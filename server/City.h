#pragma once

#include <vector>

#include "base/Random.h"
#include "city/MapRecords.h"
#include "city/raid/RaidRecords.h"
#include "server/Players.h"

class GameServer;
enum class eFTUEState;

// A raid on this player's bank, as it is remembered.
struct SufferedRaid {
  UserRaidLog log;
  int strangersBank = 0;  // what a made-up raider has at home; 0 for a real one
  bool isAvenged = false;
  RECORD(log, strangersBank, isAvenged)
};

// What a player has built and what their bank holds, as it is kept.
struct CityRecord {
  int business = 1;         // the one being built
  std::vector<int> levels;  // of its buildings
  UpgradeBuildingResponse lastBuilt;
  bool hasBank = false, hasShip = false;
  int64_t balance = 0, countedAt = 0;  // the bank's, and the last full hour that is in it
  int damage = 0, shields = 0;
  int64_t seenAt = 0, raidedAt = 0;
  std::vector<RaidOpponentProfile> offers;  // whom a raid may go to
  std::string shotAt;                       // where the last one went, and what came of it
  RaidLauchData shot;
  std::vector<SufferedRaid> raids;  // the latest first
  std::string unreadRaid;
  // The bet in whose coins each star milestone pays, fixed when it is reached.
  std::vector<int> milestoneBets;
  std::vector<int64_t> later;  // moments that the clock hasn't reached yet
  RECORD(business, levels, lastBuilt, hasBank, hasShip, balance, countedAt, damage, shields, seenAt, raidedAt,
         offers, shotAt, shot, raids, unreadRaid, milestoneBets, later)
};

// A player's city with its bank, brought up to this moment. Whatever is done in it is charged, granted and
// kept in one transaction; what isn't possible is refused.
class City {
 public:
  enum class Visitor { Owner, Raider };
  City(GameServer& server, PlayerAccount& player, Visitor visitor = Visitor::Owner);

  MapUserData Progress() const;
  AllSpecialBusinessData Special() const;
  int BankLevel() const { return std::max(1, kept.business); }

  // Raises a building by one level. What a finished city brings is in the answer. Whoever says which level
  // they saw pays for no other one.
  UpgradeBuildingResponse Build(const std::string& building, std::optional<int> seen = {});
  void Unlock(const std::string& slug);
  CollectedBank Collect();
  void HireShields(int count, std::optional<int> seen = {});
  // One that was won; false when there is no room for another.
  bool TakeShield();
  void Repair();

  // For the raids (server/Raids.h).

  CityRecord kept;
  int64_t Capacity() const;  // what fits into the bank now
  int StrangersBank();       // what a made-up player has in theirs
  // A raider comes. Answers what they carry off, of a bank no fuller than `most`; a shield, if there is one,
  // keeps them out.
  int64_t LetRaid(UserRaidLog raid, int strangersBank, int64_t most = INT64_MAX);
  // Charges one energy for each and grants as many stars. One is free, once, in that step of the tutorial.
  void PayWithEnergy(int count, eFTUEState freeIn, const std::string& reason, Balances gift = {});
  void Save();
  // The player has done what that step of the tutorials asks for, and comes to the next one.
  void LeadOn(eFTUEState step, eFTUEState next);

  GameServer& server;
  PlayerAccount& player;

 private:
  int64_t PerHour(int level) const;
  const CityData* CityOf(int business) const;
  int PriceOf(int business, int level) const;
  void EarnUntil(int64_t moment);
  static void RefuseIfOutdated(std::optional<int> seen, int now);
  void FinishBusiness(UpgradeBuildingResponse& answer);
  void LetRaidersCome();
  void FixMilestones();

  Random random;
};
