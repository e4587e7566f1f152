/*
 * Keeps the server's last answer about the slots and works out what holds at this moment.
 * Remaining times are counted from told.CTM and sinceTold as a pair, so both Take overloads renew
 * the two together.
 */
#include "chests/ChestSlots.h"

#include <algorithm>

using GACHA::ChestState, GACHA::Slot;

const Slot* ChestSlots::GetChestInSlot(int place) const {
  auto found = std::ranges::find(told.SS.S, place, &Slot::I);
  return found == told.SS.S.end() ? nullptr : &*found;
}

const Slot* ChestSlots::GetChestInSlot(const std::string& id) const {
  auto found = std::ranges::find(told.SS.S, id, &Slot::_id);
  return found == told.SS.S.end() ? nullptr : &*found;
}

int ChestSlots::CurActiveSlots() const {
  bool isRentOver = told.SS.MS < MAX_CHEST_SLOT;
  // With MS at 3, a chest still lying at place 3 makes it 4.
  return told.SS.MS + (isRentOver && GetChestInSlot(MAX_CHEST_SLOT - 1));
}

int ChestSlots::GetHachingChestCount() const {
  return int(std::ranges::count_if(told.SS.S,
                                   [this](auto& chest) { return StateOf(chest) == ChestState::HATCHING; }));
}

ChestState ChestSlots::StateOf(const Slot& chest) const {
  auto state = ChestState(chest.ST);
  return state == ChestState::HATCHING && RemainingHatchTime(chest) == 0 ? ChestState::READY : state;
}

void ChestSlots::Take(GACHA::FetchSlotResponse slots) {
  told = std::move(slots);
  sinceTold.Begin();
}

void ChestSlots::Take(const Slot& chest) {
  // Counted even if the chest isn't found, so that FetchSlotData asks again instead of taking an
  // older answer.
  ++changes;
  auto mine = std::ranges::find(told.SS.S, chest._id, &Slot::_id);
  if (mine == told.SS.S.end()) return;
  *mine = chest;
  told.CTM = chest.CTM;
  sinceTold.Begin();
}

void ChestSlots::RemoveChestFromSlot(const std::string& id) {
  ++changes;
  std::erase_if(told.SS.S, [&](auto& chest) { return chest._id == id; });
}
