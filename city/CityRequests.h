#pragma once

#include <functional>
#include <string>

#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"

struct CRestResponse;
struct StarMilestoneRewards;

// What bank, police and stars ask of the server. The answers lie in `OfPlayer<PlayersCity>()` and
// `OfPlayer<StarMilestones>()`.
class CityRequests : public WholeRun<CityRequests> {
 public:
  // Hires so many officers; `done` hears whether the bank has them now. Their stars fly from `from`.
  void HirePolice(int count, Vec2 from, std::function<void(bool)> done);
  void RepairBank(std::function<void(bool)> done);
  void ClaimMoneyFromBank();

  // Quietly: nobody has asked for it, so a failure isn't told.
  void GetStarMilestoneData(bool quietly = false);
  Event<> onStarMilestones;  // they have come
  // Claims the reward with that index, or with -1 all that a finished business brings. `done` gets what was
  // granted, or null. Without an answer the milestones soon show what became of a star reward; for a business
  // `lost` is called instead when nobody can tell.
  using Claimed = std::function<void(const StarMilestoneRewards* granted)>;
  void ClaimStarMilestoneData(int starLevel, int index, bool isBusiness, Claimed done, HandlerOf<> lost = {});
  // Also claims what the city has reached, and then asks for the last raid on it.
  void GetBusinessStarData();

 private:
  void OnStart() override;
  void RefreshStarMilestones() { GetStarMilestoneData(true); }
  // With the answer, or null when that was lost but the city has changed.
  using Changed = std::function<void(const CRestResponse* answer)>;
  void ChangeCity(const char* path, Changed changed, std::function<void()> refused = {});
  Routine StartCollection(int64_t coins);
  Routine StartCollectionPolice(int stars, Vec2 from);
  void ClaimBusinessStars();
  void FindOutIfClaimed(int starLevel, Claimed done, HandlerOf<> lost);
};
