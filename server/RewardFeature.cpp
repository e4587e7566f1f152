#include <algorithm>

#include "account/UpdateReward.h"
#include "app/eFTUEState.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "tutorial/FTUEReward.h"

// What players are given beside their matches.

namespace {

constexpr int kPracticeBricks = 7;
constexpr int kMostExtraBricks = 2, kBricksForEach = 2;  // for captures in the first match

// What newcomers begin to build with comes with the step out of their first match, whatever else was asked
// for: without it they couldn't go on.
int RewardFirstMatch(Call& call, int extraBricks) {
  auto& start = call.server.configuration.Values().start;
  Balances gift{
      .bricks = start.ftueBrickReward + kBricksForEach * std::clamp(extraBricks, 0, kMostExtraBricks),
      .energies = start.ftueEnergyReward};
  return Give(call.server, call.player, gift, "tutorial", "tutorial") ? int(gift.bricks) : 0;
}

// Played again, the match gives nothing.
Json RewardPractice(Call& call) {
  FTUERewardData answer;
  bool isFirst =
      Give(call.server, call.player, {.bricks = kPracticeBricks}, "practice match", "practice match");
  answer.rewardBricks = isFirst ? kPracticeBricks : 0;
  answer.ftueLevel = call.player.profile.ftueLevel;
  answer.bricks = int(call.player.profile.bricks);
  return ToTree(answer);
}

Json UpdateTutorial(Call& call) {
  auto update = call.Body<CFtueData>();
  if (update.rewardType == kPracticeReward) return RewardPractice(call);
  auto& profile = call.player.profile;
  int level = std::atoi(update.level.c_str());
  FTUERewardData answer;
  // The levels beyond the last one are the device's own affair.
  if (level > profile.ftueLevel && level <= int(eFTUEState::allFTUECompleted)) {
    bool isFirstStep = profile.ftueLevel < int(eFTUEState::BuildBankState);
    profile.ftueLevel = level;
    call.server.players.Save(call.player);
    if (isFirstStep && level >= int(eFTUEState::BuildBankState))
      answer.rewardBricks = RewardFirstMatch(call, update.extraBricks);
  }
  LoginStreakData streak = DailyLogin(call.server, call.player);
  if (streak.bonusStreak >= 0)
    answer.loginReward = {streak.bonusStreak, profile.ftueLevel, streak.loginReward, {}};
  answer.ftueLevel = profile.ftueLevel;
  answer.bricks = int(profile.bricks);
  return ToTree(answer);
}

// Each version is rewarded once, by the configuration and not by what the game asks for.
Json ClaimUpdate(Call& call) {
  auto notice = call.server.configuration.Shown(POPUPORDER::WhatsNew);
  if (!notice || notice->active != 1 || !notice->updateInfo) throw Refusal("there is no update");
  auto& update = *notice->updateInfo;
  Balances gift = AmountOf(update.ctype, update.amount);
  bool isNew =
      Give(call.server, call.player, gift, "update to " + update.version, "update " + update.version);
  return ToTree(AppUpdateRewardData{{isNew ? int(gift.gems) : 0}});
}

Json ClaimFreeEnergy(Call& call) {
  if (!GiveFreeEnergy(call.server, call.player)) throw Refusal("no free energy now");
  return {};
}

}  // namespace

Feature RewardFeature(GameServer&) {
  return {{
              {"POST", NetworkConstant::updateFtueFlag, UpdateTutorial},
              {"POST", NetworkConstant::claim_app_update_rewards, ClaimUpdate},
              {"POST", NetworkConstant::claim_free_energy_rewards, ClaimFreeEnergy},
          },
          {},
          {}};
}
