#pragma once

#include <optional>

#include "chests/ChestRecords.h"
#include "server/Economy.h"
#include "server/Players.h"

class GameServer;
struct LobbiesModelData;

// A chest that was opened lately. Its answer may be asked for again, and something can still follow it.
struct OpenedChest {
  OpenChestResponse won;
  int64_t bet = 0;
  std::optional<OpenChestResponse> mystery;  // its mystery card, once a video has revealed it
  std::optional<GACHA::Slot> slot;           // where it lay
  std::string sold;                          // or what the store calls it
  RECORD(won, bet, mystery, slot, sold)
};

// All that is kept of a player's chests.
struct KeptChests {
  std::vector<GACHA::Slot> slots;   // those with a chest
  std::vector<OpenedChest> opened;  // the latest first
  int64_t rentedUntil = 0;          // the fourth slot
  bool hadFirst = false;
  RECORD(slots, opened, rentedUntil, hadFirst)
};

// A player's chests: those that were won lie in slots until they are opened, and the store sells others.
// Whatever is done with them is charged, granted and kept in one transaction; what isn't possible is refused.
class Chests {
 public:
  Chests(GameServer& server, PlayerAccount& player);

  GACHA::FetchSlotResponse Slots() const;
  // What a match brings, if there is a free slot for it. Answers its type, or -1.
  int Win(const LobbiesModelData& lobby, int place);
  // Beside another one it takes a video.
  GACHA::ChangedSlot Start(const GACHA::ChestVideo& wish);
  GACHA::ChangedSlot WatchVideo(const GACHA::ChestVideo& video);
  GACHA::ChangedSlot Hurry(const std::string& id, int64_t milliseconds);
  GACHA::RentedSlot RentSlot(const GACHA::SlotRequest& wish);

  // Free once it is ready.
  OpenChestResponse Open(const GACHA::ChestRequest& wish);
  OpenChestResponse OpenOneMore(const GACHA::OneMoreChest& like);
  OpenChestResponse RevealMystery(const GACHA::ChestRequest& wish);

  GACHA::StoreChestsConfig OnSale() const;
  OpenChestResponse Buy(const GACHA::BoughtChest& wish);

 private:
  const Economy::Chests& Prices() const;
  GACHA::Slot& At(const std::string& id);
  OpenedChest* FindOpened(const std::string& id);
  bool IsRented() const;
  int CountSlots() const { return Prices().slots + IsRented(); }
  bool IsHatching(const GACHA::Slot& slot) const;
  bool IsReady(const GACHA::Slot& slot) const;
  GACHA::ChangedSlot Changed(GACHA::Slot& slot);
  void Pay(int gems, const std::string& reason);
  OpenedChest& Unpack(const GACHA::ChestContents& contents, int type, int64_t bet, int price,
                      const std::string& reason, const std::string& id);
  void Save();

  GameServer& server;
  PlayerAccount& player;
  KeptChests kept;
};
