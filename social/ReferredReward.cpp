/*
 * Reduces a reward record to the one thing shown for it. The kinds are tried in a fixed order, and
 * the first lambda to return true fills the fields and ends the chain. With nothing to give, the
 * fields keep their defaults.
 */
#include "social/ReferredReward.h"

#include "app/ItemArt.h"
#include "app/OfPlayer.h"
#include "items/EquipmentDataRoot.h"

ReferredReward::ReferredReward(const ReferReward& reward) {
  auto isMoney = [this](const char* icon, const char* term, int value, Money worth) {
    if (value < 1) return false;
    art = icon;
    title = term;
    amount = value;
    money = worth;
    return true;
  };
  // Ids count from 0 here, so only a negative one means no item. An id missing from the equipment
  // data still wins, with an empty title.
  auto isItem = [this](EquipmentItemType kind, int id) {
    if (id < 0) return false;
    art = ItemArt(kind, id);
    auto item = OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(kind, id);
    title = item ? item->title : "";
    return true;
  };
  // With 0 coins, 5 gems and a picture, the gems are shown and the picture is not looked at.
  isMoney("icons/coin", "66", reward.coins, {.coins = reward.coins}) ||
      isMoney("icons/gem", "72", reward.gems, {.gems = reward.gems}) ||
      isMoney("icons/energy", "73", reward.energies, {.energies = reward.energies}) ||
      isItem(EquipmentItemType::AVATAR, reward.avtar) || isItem(EquipmentItemType::FRAME, reward.frame);
}
