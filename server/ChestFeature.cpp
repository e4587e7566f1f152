#include <algorithm>

#include "base/Cipher.h"
#include "base/Milliseconds.h"
#include "chests/ChestRecords.h"
#include "server/Chests.h"
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Rewards.h"

// The four slots for chests: what is won lies in them until it is opened.

namespace {

using GACHA::ChestState;
using Milliseconds::kHour;

constexpr int kSlots = 3, kAtOnce = 2;

struct KeptChests {
  std::vector<GACHA::Slot> slots;
  std::vector<OpenChestResponse> opened;  // the latest first
  RECORD(slots, opened)
  static constexpr const char* kept = "chests";
};

GACHA::Slot* Named(KeptChests& chests, const std::string& id) {
  auto found = std::ranges::find(chests.slots, id, &GACHA::Slot::_id);
  return found == chests.slots.end() ? nullptr : &*found;
}

Json Slots(Call& call) {
  auto chests = call.server.players.Load<KeptChests>(call.player.id, KeptChests::kept);
  return ToTree(GACHA::FetchSlotResponse{{chests.slots, kSlots, kAtOnce, 0}, call.server.Now()});
}

Json StartUnlock(Call& call) {
  auto& server = call.server;
  auto chests = server.players.Load<KeptChests>(call.player.id, KeptChests::kept);
  auto slot = Named(chests, call.Body<GACHA::ChestRequest>().chestId);
  if (!slot) throw Refusal("there is no such chest");
  auto hatches = [&](auto& other) {
    return other.ST == int(ChestState::HATCHING) && other.UAT > server.Now();
  };
  if (slot->ST == int(ChestState::LOCKED)) {
    if (std::ranges::count_if(chests.slots, hatches) >= kAtOnce) throw Refusal("others come first");
    slot->ST = int(ChestState::HATCHING);
    slot->UAT = server.Now() + slot->SPS.UA;
  }
  slot->CTM = server.Now();
  server.players.Store(call.player.id, KeptChests::kept, chests);
  return ToTree(GACHA::ChangedSlot{*slot});
}

Json Collect(Call& call) {
  auto& server = call.server;
  auto chests = server.players.Load<KeptChests>(call.player.id, KeptChests::kept);
  std::string id = call.Body<GACHA::ChestRequest>().chestId;
  if (auto before = std::ranges::find(chests.opened, id, &OpenChestResponse::CID);
      before != chests.opened.end())
    return ToTree(*before);
  auto slot = Named(chests, id);
  if (!slot) throw Refusal("there is no such chest");
  if (slot->ST != int(ChestState::HATCHING) || slot->UAT > server.Now()) throw Refusal("it isn't ready");
  OpenChestResponse won{id, {}, {}, slot->CHT};
  won.CUR.C = slot->SPS.CR.at(0).AR.at(0);
  CardData coins;
  coins.RC = CardRewardCategory::Currency;
  coins.A = won.CUR.C;
  won.CA.push_back(coins);
  Give(server, call.player, {.coins = won.CUR.C}, "chest", "chest " + id);
  std::erase_if(chests.slots, [&](auto& other) { return other._id == id; });
  chests.opened.insert(chests.opened.begin(), won);
  server.players.Store(call.player.id, KeptChests::kept, chests);
  return ToTree(won);
}

}  // namespace

int WinChest(GameServer& server, const PlayerAccount& player, const LobbiesModelData& lobby, int place) {
  auto chests = server.players.Load<KeptChests>(player.id, KeptChests::kept);
  int free = 0;
  while (std::ranges::count(chests.slots, free, &GACHA::Slot::I)) ++free;
  if (free >= kSlots) return -1;
  GACHA::Slot slot;
  slot._id = RandomId(24);
  slot.I = free;
  slot.CHT = 1;
  slot.LID = lobby.lobbyId;
  slot.RA = place;
  slot.ST = int(ChestState::LOCKED);
  slot.SPS.UA = 2 * kHour;
  slot.SPS.CR = {{GACHA::CurrencyType::COIN, {lobby.betCoins / 2, lobby.betCoins}}};
  chests.slots.push_back(slot);
  server.players.Store(player.id, KeptChests::kept, chests);
  return slot.CHT;
}

Feature ChestFeature(GameServer&) {
  return {{{"GET", NetworkConstant::FetchSlotData, Slots},
           {"POST", NetworkConstant::UnlockChest, StartUnlock},
           {"POST", NetworkConstant::OpenChest, Collect}},
          {},
          {}};
}
