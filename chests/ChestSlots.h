#pragma once

#include <set>
#include <string>

#include "app/SinceTold.h"
#include "chests/ChestRecords.h"

// The chests that the player has won, as the server answered last: `OfPlayer<ChestSlots>()`.
struct ChestSlots {
  static constexpr int MAX_CHEST_SLOT = 4;  // the last is rented

  GACHA::FetchSlotResponse told;
  SinceTold sinceTold;
  std::set<std::string> asked;  // chests with a request under way
  int changes = 0;              // an answer to an earlier request doesn't know of the last one

  bool AreKnown() const { return sinceTold.HasBegun(); }
  // By their place, from 0, or by their id; null for none.
  const GACHA::Slot* GetChestInSlot(int place) const;
  const GACHA::Slot* GetChestInSlot(const std::string& id) const;

  // The one that was won last.
  const GACHA::Slot* Latest() const { return told.SS.S.empty() ? nullptr : &told.SS.S.back(); }

  // Slots that the player may fill. One that was rented stays as long as a chest lies in it.
  int CurActiveSlots() const;
  bool IsSlotFull() const { return AreKnown() && int(told.SS.S.size()) >= CurActiveSlots(); }
  // The last one, as long as nobody has rented it.
  bool IsForRent(int place) const {
    return AreKnown() && place == MAX_CHEST_SLOT - 1 && RentLeft() == 0 && !GetChestInSlot(place);
  }
  int GetHachingChestCount() const;
  bool MayHatchMore() const { return GetHachingChestCount() < told.SS.PUC; }

  // As it is now: one whose time is over is ready without a word from the server.
  GACHA::ChestState StateOf(const GACHA::Slot& chest) const;
  // Milliseconds.
  int64_t RemainingHatchTime(const GACHA::Slot& chest) const { return Until(chest.UAT); }
  int64_t RentLeft() const { return Until(told.SS.PCSET); }
  // In gems, to have it now.
  int OpeningCost(const GACHA::Slot& chest) const { return chest.PriceNow(RemainingHatchTime(chest)); }

  void Take(GACHA::FetchSlotResponse slots);
  // The server has changed one of them, or it has been opened.
  void Take(const GACHA::Slot& chest);
  void RemoveChestFromSlot(const std::string& id);

 private:
  int64_t Until(int64_t moment) const { return sinceTold.Left(moment - told.CTM); }
};
