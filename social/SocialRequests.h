#pragma once

#include <string>

#include "engine/core/Singleton.h"

// What friends and invitations ask of the server. The answers lie in `OfPlayer<Invitations>()`,
// `OfPlayer<Reports>()` and the player's profile.
class SocialRequests : public WholeRun<SocialRequests> {
 public:
  void GetReferANdEarnMilestoneData(HandlerOf<> then = {});
  void GetReferANdEarnReferalListData();
  // Whoever was reported is warned.
  void CheckReportPlayerStatus();

 private:
  void OnStart() override;
};
