#pragma once

#include <set>
#include <utility>

#include "app/SinceTold.h"
#include "items/ItemRecords.h"

// The game's items as this player has them: `OfPlayer<EquipmentDataRoot>()`. The catalogue says what there
// is, another answer what the player has of it; either may come first.
class EquipmentDataRoot {
 public:
  static constexpr const char* kept = "EquipmentDataRootPref";  // the catalogue's preference

  EquipmentDataRoot();  // with the catalogue that came last, or else the one that is built in

  // As it stands this moment, in the catalogue's order.
  const std::vector<EquipmentItemData>& GetEquipmentData(EquipmentItemType kind);
  // Null for what isn't in the catalogue.
  const EquipmentItemData* GetEquipmentOnId(EquipmentItemType kind, int id);

  void TakeCatalogue(EquipmentData told);
  void TakeOwned(EquipmentData told);
  // The server has changed one of them.
  void Take(const ChangedItem& changed);
  // A chest held cards of it.
  void UpdateData(const CardData& card);
  // Lays what the player has over the catalogue, and the videos that the server hasn't counted yet.
  void UpdateInventoryData();
  // Milliseconds until the first of the lent ones goes back; 0 when none is lent.
  int64_t UntilReturn() const;

  using Name = std::pair<EquipmentItemType, int>;
  std::set<Name> asked;  // items with a request under way
  std::set<Name> fresh;  // new since the player last looked at their page
  int changes = 0;       // an answer to an earlier request doesn't know of the last one

 private:
  EquipmentItemData* Find(EquipmentItemType kind, int id);
  EquipmentItemData& OwnOf(EquipmentItemType kind, int id);
  void Change(EquipmentItemType kind, const EquipmentItemData& now);

  EquipmentData catalogue, owned, merged;
  SinceTold sinceTold;
};
