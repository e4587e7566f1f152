#pragma once

#include <string>
#include <vector>

#include "base/Record.h"

struct ReferReward {
  int gems = 0;
  int coins = 0;
  int energies = 0;
  int frame = -1;
  int avtar = -1;
  RECORD(gems, coins, energies, frame, avtar)
};

struct ReferInviteProgress {
  int targetAchieved = 0;
  int target = 0;  // what the last milestone needs
  RECORD(targetAchieved, target)
};

struct ReferUserMilestone {
  int target = 0;
  ReferReward rewards;
  int nextTarget = 0;
  RECORD(target, rewards, nextTarget)
};

struct ReferMilestoneData {
  ReferInviteProgress inviteProgress;
  std::vector<ReferUserMilestone> userMilestones;
  std::string error;
  RECORD(inviteProgress, userMilestones, error)
};

// Answers GET "/user/referral_milestones".
struct ReferAndEarnMilestoneRoot {
  ReferMilestoneData data;
  RECORD(data)
};

struct referalPlayerData {
  ReferReward R;
  std::string UID;
  std::string N;               // name
  bool energyDiscard = false;  // energy beyond the player's limit is dropped
  RECORD(R, UID, N, energyDiscard)
};

// One invitation that both sides are rewarded for.
struct ReferNEReferalListData {
  referalPlayerData SEN;  // who invited
  referalPlayerData REC;  // who came
  std::string RID;
  RECORD(SEN, REC, RID)
};

// Answers GET "/user/refferals_list".
struct ReferNEReferalListRoot {
  std::vector<ReferNEReferalListData> data;
  RECORD(data)
};

// Body of POST "/user/claim_referral_reward".
struct CClaimReferReward {
  std::string RID;
  RECORD(RID)
};
