#pragma once

#include <string>

#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

struct CFreeReward;
struct ClaimedGoal;
struct CRestErrorResponse;
struct CRestResponse;

// What goals, free rewards and free energy ask of the server. The answers lie in `OfPlayer<Goals>()`,
// `OfPlayer<RewardVideos>()` and `OfPlayer<FreeEnergy>()`.
class RewardRequests : public WholeRun<RewardRequests> {
 public:
  // Daily goals, by their place in the list. Another one instead costs gems.
  void GetCurrentGoals();
  // If the screen that would let the reward fly has closed, the counters have it at once.
  void ClaimGoalRewards(int goalId, HandlerOf<const ClaimedGoal&> claimed = {});
  void ResetGoalWithID(int goalId, int level, int gems, HandlerOf<> replaced = {});
  void refreshGoalsAndProfile();
  // A request for goals has ended, well or not: they are known as well as they can be.
  Event<> onGoals;

  // The free gift (slot 0, "freeReward") and those for watched videos (from 1, "watchReward"). One that is
  // earned while the server can't be told is claimed when the connection is back, or at the next start.
  void GetFreeRewards();
  void ClaimFreeReward(int slot, const std::string& kind);
  // Of today's videos, from 1: it was watched to its end, but the server may not know.
  static bool IsWatched(int video);
  // Whether coins wait for the player, given by somebody: then FreeRewardPopup shows them.
  void FetchFreeRewardAvailability();

  // For players without energy. With it they go on with what they lacked it for: see FreeEnergy.
  void ClaimFreeEnergyRewards(std::string performAction);

 private:
  void OnStart() override;
  void OnSocket(SOCKET_STATE state);
  void SendOpenClaims();
  // `isAwaited`: the player has just earned it, and sees it fly.
  void Send(const CFreeReward& claim, bool isAwaited);
  void OnFreeRewardFailed(const CFreeReward& claim, const CRestErrorResponse& reply);
  void OnFreeEnergy(const CRestResponse& reply);
  void OnNoFreeEnergy(const CRestErrorResponse& reply);
  void afterCollectingFreeEnergy();  // with the profile that brings it
};
