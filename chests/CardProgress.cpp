/*
 * Shows an item's cards as a bar and as "count/needed"; once they suffice the bar changes its art,
 * and it stays full when no cards are needed.
 */
#include "chests/CardProgress.h"

#include <algorithm>

#include "chests/ItemRecords.h"
#include "engine/template/Templates.h"

COMPONENT(CardProgress);

void CardProgress::Show(const EquipmentItemData& item) {
  int needed = item.CardsForNext();
  filling->SetArt(item.count >= needed ? "ui/bar-go" : "ui/bar-calm");
  filling->SetFill(needed > 0 ? std::min(1.f, float(item.count) / float(needed)) : 1);
  filling->Object().SetShown(item.count > 0);
  cardIcon->SetArt("icons/card-" + item.Rarity());
  textCardCount->Set(Fill("{0}/{1}", item.count, needed));
}
