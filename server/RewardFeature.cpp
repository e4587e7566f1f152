#include "net/UpdateReward.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "tutorial/FTUEReward.h"

// What players are given beside their matches.

namespace {

constexpr int kOfflineLevel = 100;  // from there on the tutorial's levels are the device's own affair

Json UpdateTutorial(Call& call) {
  auto update = call.Body<CFtueData>();
  auto& profile = call.player.profile;
  int level = std::atoi(update.level.c_str());
  if (level > profile.ftueLevel && level < kOfflineLevel) {
    profile.ftueLevel = level;
    call.server.players.Save(call.player);
  }
  FTUERewardData answer;
  if (update.rewardFlag == "true") {
    auto& start = call.server.configuration.Values().start;
    bool inCoins = update.rewardType == "coins";
    Balances gift;
    (inCoins ? gift.coins : gift.bricks) = inCoins ? start.ftueCoinReward : start.ftueBrickReward;
    if (Give(call.server, call.player, gift, "tutorial", "tutorial")) answer.rewardBricks = int(gift.bricks);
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
