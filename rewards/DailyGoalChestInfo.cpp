/*
 * Fills the popup that explains the star chest, once when it is created: first the progress from
 * the player's Goals, then the ranges of coins, gems and energy from the game's config. The ranges
 * depend on the first classic lobby's bet and on the current star target; when either finds no
 * match, their texts stay as the template has them.
 */
#include "rewards/DailyGoalChestInfo.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/AbbrevationUtility.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "lobby/LobbieConfigManager.h"
#include "rewards/Goals.h"

COMPONENT(DailyGoalChestInfo);

namespace {

std::string Range(int least, int most) {
  auto shown = [](int amount) { return AbbrevationUtility::AbbreviateNumber(amount); };
  return shown(least) + " - " + shown(most);
}

}  // namespace

void DailyGoalChestInfo::OnCreate() {
  ok->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  if (!Of<Templates>().showSamples) UpdataInfo();
}

void DailyGoalChestInfo::UpdataInfo() {
  auto& stars = OfPlayer<Goals>().GoalsData.data.goalsMilestone;
  chest->SetArt(std::string("chests/") + OfPlayer<Goals>().NextChest());
  DailyMilestoneFillBar->SetFill(OfPlayer<Goals>().PartOfChest());
  chestDone->SetShown(OfPlayer<Goals>().AreChestsOpened());
  DailyMilestoneFillText->Set(fmt::format("{}/{}", stars.achievedPoints, stars.targetPoints));
  FillinfoText->SetTerm("goals.chest-info", {stars.targetPoints});

  auto lobbies = LobbieConfigManager::CurrentLobbies().PUBLIC.CLASSIC;
  auto& table = TheConfig().daliyGoalChestData.Milestone;
  if (!table || !lobbies || lobbies->empty()) return;
  auto tier = std::ranges::find(*table, lobbies->front().betCoins, &CDGMilestone::entry);
  if (tier == table->end()) return;
  for (auto& row : tier->starmilestone) {
    // A row can serve several star targets, so the current one is looked for in its list, and a
    // row without it is passed over.
    if (std::ranges::count(row.starmilestone, stars.targetPoints) == 0) continue;
    coinValue->Set(Range(row.mincoin, row.maxcoin));
    gemsValue->Set(Range(row.mingems, row.maxgems));
    // Equal bounds give a single number: 5 and 5 show "5", 5 and 10 show "5 - 10".
    bool isOne = row.minenergy == row.maxenergy;
    eneryValue->Set(isOne ? std::to_string(row.maxenergy) : Range(row.minenergy, row.maxenergy));
  }
}
