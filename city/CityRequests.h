#pragma once

#include <functional>
#include <string>

#include "app/Singleton.h"
#include "engine/core/Operation.h"

struct CRestErrorResponse;
struct StarMilestoneRewards;

// What the city asks of the server. The answers lie in `OfPlayer<Raids>()` and `OfPlayer<StarMilestones>()`.
class CityRequests : public WholeRun<CityRequests> {
 public:
  // One is asked for at a time. The player sees its energy go at once; what it really cost shows when they
  // leave the raid, and nothing if the server refuses it.
  void RaidNow(std::function<void()> refused = {});
  // What a raid has brought, until it has flown to the player's balances.
  static constexpr const char* kLoot = "loot";
  void GetRaidLog(std::function<void()> then = {});
  // Tells the analytics how often this player was raided, what that cost, and how often the police was there.
  static void TellOfRaids();
  void GetLastRaidSummary();
  void ClaimRaidSummary(const std::string& raidId);

  // `done` hears whether the bank has them now: so many at once. Their stars fly from there on the screen.
  void HirePolice(int count, Vec2 from, std::function<void(bool)> done);
  void RepairBank(std::function<void(bool)> done);
  void ClaimMoneyFromBank();

  // Quietly: nobody has asked for it, so a failure isn't told.
  void GetStarMilestoneData(bool quietly = false);
  Event<> onStarMilestones;  // they have come
  // The reward with that index, or -1 for all that a finished business brings. Hands over what the server has
  // granted, or null; what became of a star reward without an answer shows in the milestones soon after.
  using Claimed = std::function<void(const StarMilestoneRewards* granted)>;
  void ClaimStarMilestoneData(int starLevel, int index, bool isBusiness, Claimed done);
  // Also claims what the city has reached.
  void GetBusinessStarData();

 private:
  void OnStart() override;
  void OnSceneChange(std::string from, std::string to);
  void EnterRaid();
  void ChangeCity(const char* path, std::function<void()> changed, std::function<void()> refused = {});
  Routine StartCollection(int coins);
  Routine StartCollectionPolice(int stars, Vec2 from);
  void CheckStarsNotification();
  void ClaimBusinessStars();
  void FindOutIfClaimed(int starLevel, Claimed done);
};
