#include "items/CardProgress.h"

#include <algorithm>

#include "engine/template/Templates.h"
#include "items/ItemRecords.h"

COMPONENT(CardProgress);

void CardProgress::Show(const EquipmentItemData& item) {
  int count = item.count, needed = item.CardsForNext();
  if (!needed) count = needed = item.cardRequired;  // its cards are complete
  filling->SetArt(count >= needed ? "ui/bar-go" : "ui/bar-calm");
  filling->SetFill(needed > 0 ? std::min(1.f, float(count) / float(needed)) : 1);
  filling->Object().SetShown(count > 0);
  cardIcon->SetArt("icons/card-" + item.Rarity());
  textCardCount->Set(Fill("{0}/{1}", count, needed));
}
