/*
 * Shows an item's cards against those its next step takes, and can replay the last gain.
 */
#include "items/CardProgress.h"

#include <algorithm>
#include <cmath>

#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "items/ItemRecords.h"

COMPONENT(CardProgress);

constexpr double kTurns = 0.3, kFills = 0.6;  // once its card lies open

void CardProgress::Show(const EquipmentItemData& item) {
  // A filling still under way would write its numbers over the new ones.
  Of<Tweens>().Kill(*this);
  count = item.count, needed = item.CardsForNext();
  if (!needed) count = needed = item.cardRequired;  // its cards are complete
  cardIcon->SetArt("icons/card-" + item.Rarity());
  ShowCount(float(count));
}

void CardProgress::FillUp(int won) {
  // With 7 cards of which 3 were won, the bar starts at 4 and climbs to 7. Show must come first,
  // as it sets `count`.
  float before = float(std::max(0, count - won));
  ShowCount(before);
  Tween(*this, kFills, [this, before] {
    return [this, before](float part) { ShowCount(Between(before, float(count), part)); };
  }).After(kTurns);
}

void CardProgress::ShowCount(float cards) {
  filling->SetArt(cards >= float(needed) ? "ui/bar-go" : "ui/bar-calm");
  filling->SetFill(needed > 0 ? std::min(1.f, cards / float(needed)) : 1);
  filling->Object().SetShown(cards > 0);
  textCardCount->Set(Fill("{0}/{1}", std::lround(cards), needed));
}
