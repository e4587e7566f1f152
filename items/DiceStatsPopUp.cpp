/*
 * Fills a popup with one column for each level of the dice, marking the level that the player has.
 */
#include "items/DiceStatsPopUp.h"

#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"
#include "items/ItemRecords.h"

COMPONENT(DiceStatsPopUp);

void DiceStatsPopUp::Show(const EquipmentItemData& dice) {
  auto popup = ScreenFlow::Instance()->ShowPopup<DiceStatsPopUp>(EPopup::DICESTATS);
  if (!popup) return;
  bool isOwned = dice.state != EuipmentItemStatus::LOCKED;
  for (size_t i = 0; i < popup->levels.size(); ++i) {
    auto& column = *popup->levels[i];
    column.SetShown(i < dice.upgrades.size());
    // Columns beyond the last level stay hidden and must be skipped, as `upgrades` has no entry
    // for them.
    if (!column.IsShown()) continue;
    auto& step = dice.upgrades[i];
    // Both numbers count from 0; locked dice get no mark.
    column.FindBelow("now")->SetShown(isOwned && int(i) == dice.level);
    for (auto [name, boost] :
         {std::pair("coins", step.coinBoost), {"xp", step.xpBoost}, {"raids", step.raidBoost}})
      column.FindBelow(name)->Get<::Text>()->Set(Fill("+{0}%", boost));
  }
}
