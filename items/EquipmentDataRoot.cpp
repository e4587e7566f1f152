/*
 * Keeps the catalogue of items and what the player owns apart, and builds from both the merged
 * list that readers get. TakeCatalogue and TakeOwned replace one source each, while Take and
 * UpdateData alter single items through Change; all of them end in UpdateInventoryData, which
 * builds `merged` anew. References into that list shouldn't be held across such a change.
 */
#include "items/EquipmentDataRoot.h"

#include "base/Files.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "items/ItemVideos.h"

namespace {

using enum EquipmentItemType;
constexpr EquipmentItemType kKinds[] = {DICE, FRAME, TOKEN, THEME, AVATAR, EMOJI};

EquipmentItemData* FindIn(std::vector<EquipmentItemData>& items, int id) {
  auto found = std::ranges::find(items, id, &EquipmentItemData::id);
  return found == items.end() ? nullptr : &*found;
}

bool NeedsVideos(const EquipmentItemData& item) {
  return item.state == EuipmentItemStatus::LOCKED && item.currencyType == UpgradeCurrencyType::VIDEO;
}

}  // namespace

EquipmentDataRoot::EquipmentDataRoot() {
  EquipmentData known;
  // The catalogue kept on the device comes first, and the file among the assets steps in if it
  // can't be read.
  if (!ReadJson(Of<Device>().Protected().GetText(kept), known))
    if (auto text = Files::Read(Engine::Folder() + "/assets/config/items.json")) ReadJson(*text, known);
  TakeCatalogue(known);
}

EquipmentItemData* EquipmentDataRoot::Find(EquipmentItemType kind, int id) {
  return FindIn(merged.GetEquipmentData(kind), id);
}

const std::vector<EquipmentItemData>& EquipmentDataRoot::GetEquipmentData(EquipmentItemType kind) {
  // Brings the time left up to date at each reading. It stays at 1 or more, because 0 means that
  // an item isn't on loan.
  for (auto& own : owned.GetEquipmentData(kind))
    if (auto item = own.exp ? Find(kind, own.id) : nullptr)
      item->exp = std::max<int64_t>(1, sinceTold.Left(own.exp));
  return merged.GetEquipmentData(kind);
}

const EquipmentItemData* EquipmentDataRoot::GetEquipmentOnId(EquipmentItemType kind, int id) {
  // Called for its effect on `exp`, not for its result.
  GetEquipmentData(kind);
  return Find(kind, id);
}

void EquipmentDataRoot::TakeCatalogue(EquipmentData told) {
  told.TakeGroups();
  catalogue = std::move(told);
  // Keeps the full number of videos, since UpdateInventoryData counts `amount` down.
  for (auto kind : kKinds)
    for (auto& item : catalogue.GetEquipmentData(kind))
      if (NeedsVideos(item)) item.maxAmount = item.amount;
  UpdateInventoryData();
}

void EquipmentDataRoot::TakeOwned(EquipmentData told) {
  owned = std::move(told);
  sinceTold.Begin();
  UpdateInventoryData();
}

void EquipmentDataRoot::UpdateInventoryData() {
  // Starting from the plain catalogue keeps the video steps below from adding up over several
  // updates.
  merged = catalogue;
  for (auto kind : kKinds)
    for (auto& own : owned.GetEquipmentData(kind)) {
      auto item = Find(kind, own.id);
      if (!item) continue;
      item->count = own.count;
      item->state = own.state;
      item->level = own.level;
      item->exp = own.exp;
      if (own.amount >= 0) item->amount = own.amount;
      item->active = own.state != EuipmentItemStatus::LOCKED;
    }
  // Counts videos that the owned data doesn't include yet. With count 2 and amount 3, an entry
  // with watched 2 makes them 3 and 2, while one with watched 1 changes nothing.
  for (auto& video : ItemVideos::OfThisPlayer())
    if (auto item = Find(video.kind, video.id); item && NeedsVideos(*item) && video.watched >= item->count) {
      ++item->count;
      --item->amount;
    }
}

EquipmentItemData& EquipmentDataRoot::OwnOf(EquipmentItemType kind, int id) {
  auto& all = owned.GetEquipmentData(kind);
  if (auto own = FindIn(all, id)) return *own;
  auto item = FindIn(catalogue.GetEquipmentData(kind), id);
  // The reference holds until the next item is added to this list.
  return all.emplace_back(item ? *item : EquipmentItemData{.id = id});
}

void EquipmentDataRoot::Change(EquipmentItemType kind, const EquipmentItemData& now) {
  auto& own = OwnOf(kind, now.id);
  // Compared before the old entry is overwritten, or a newly unlocked item couldn't be told from
  // one owned before.
  bool isNew = own.state == EuipmentItemStatus::LOCKED && now.state != EuipmentItemStatus::LOCKED;
  if (isNew) fresh.emplace(kind, now.id);
  own = now;
  ++changes;
  UpdateInventoryData();
}

void EquipmentDataRoot::Take(const ChangedItem& changed) {
  // A copy, so that Change still finds the old state to compare with.
  EquipmentItemData now = OwnOf(changed.type, changed.item.id);
  now.level = changed.item.level;
  now.count = changed.item.count;
  now.state = EuipmentItemStatus(changed.item.state);
  if (changed.item.amount >= 0) now.amount = changed.item.amount;
  Change(changed.type, now);
}

void EquipmentDataRoot::UpdateData(const CardData& card) {
  if (card.IT != CardItemType::Inventory) return;
  EquipmentItemData now = OwnOf(card.INT, card.IID);
  if (card.isNew) {
    now.exp = 0;  // what was lent stays
    fresh.emplace(card.INT, card.IID);
  }
  // A negative number means that the card doesn't tell this value, and the old one stays.
  if (card.CC >= 0) now.count = card.CC;
  if (card.L >= 0) now.level = card.L;
  if (card.ST >= 0) now.state = EuipmentItemStatus(card.ST);
  Change(card.INT, now);
}

int64_t EquipmentDataRoot::UntilReturn() const {
  // Ends as the shortest time left: loans with 300 and 120 left give 120, and 0 means that nothing
  // is on loan.
  int64_t next = 0;
  for (auto kind : kKinds)
    for (auto& own : owned.GetEquipmentData(kind))
      if (int64_t left = own.exp ? std::max<int64_t>(1, sinceTold.Left(own.exp)) : 0; left)
        next = next ? std::min(next, left) : left;
  return next;
}
