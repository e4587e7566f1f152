#include <gtest/gtest.h>

#include "chests/ItemCard.h"
#include "chests/ItemRecords.h"
#include "engine/draw/Art.h"
#include "match/board/SkinArt.h"
#include "tests/driver/PlayMatch.h"

namespace {

using enum ItemOffer;

EquipmentItemData Dice(int level, int count, EuipmentItemStatus state = EuipmentItemStatus::UNLOCKED) {
  EquipmentItemData item;
  item.state = state;
  item.level = level;
  item.count = count;
  item.cardRequired = 5;
  item.upgrades = {{.level = 0}, {.level = 1, .cardRequired = 4}, {.level = 2, .cardRequired = 8}};
  return item;
}

TEST(Wardrobe, ACardOffersTheOneThingThatIsNext) {
  constexpr auto kLocked = EuipmentItemStatus::LOCKED;
  auto priced = [](UpgradeCurrencyType currency) {
    EquipmentItemData item;
    item.currencyType = currency;
    item.amount = 3;
    return item;
  };
  auto hidden = Dice(0, 0, kLocked), lent = Dice(0, 9), plain = EquipmentItemData{};
  lent.exp = 1000;
  plain.state = EuipmentItemStatus::FREE;
  const struct {
    EquipmentItemData item;
    bool isWorn;
    ItemOffer offer;
  } cases[] = {{hidden, false, Lobby},
               {Dice(0, 2, kLocked), false, Cards},
               {Dice(0, 3), true, Cards},
               {Dice(0, 4), true, Upgrade},
               {Dice(1, 7), false, Cards},
               {Dice(2, 99), false, Maxed},
               {lent, false, TimeLeft},
               {priced(UpgradeCurrencyType::GEMS), false, Price},
               {priced(UpgradeCurrencyType::VIDEO), false, Videos},
               {plain, false, Use},
               {plain, true, InUse}};
  for (auto& [item, isWorn, offer] : cases)
    EXPECT_EQ(ItemCard::OfferOf(item, isWorn), offer)
        << "level " << item.level << ", " << item.count << " cards, state " << int(item.state);
}

}  // namespace
