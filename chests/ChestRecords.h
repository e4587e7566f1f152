#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "app/ChestRewards.h"
#include "base/Milliseconds.h"

// The chests in the player's slots, and those of the store. The short names are the server's: they are
// spelled out beside them. All times are the server's, in milliseconds. They have a namespace because there
// are other records called Slot and RewardData.

namespace GACHA {

enum class ChestState { READY, LOCKED, HATCHING, OPENED, TO_BE_REMOVED };

// What may be in a chest.
struct CurrencyRewardInfo {
  CurrencyType CUT = CurrencyType::COIN;
  std::vector<int> AR;  // the least and the most
  RECORD(CUT, AR)
};
struct GuaranteedRewardInfo {
  CardTier CT = CardTier::Standard;
  int CO = 0;  // so many cards of that tier, or more
  RECORD(CT, CO)
};

// What a chest promises, and what comes out of it.
struct ChestContents {
  std::vector<int> CCR;                // cards, the least and the most
  std::vector<CurrencyRewardInfo> CR;  // currencies
  std::vector<GuaranteedRewardInfo> GC;
  bool hasMystery = false;   // one more card, for a video
  bool hasAllItems = false;  // also those that are won only for higher bets
  RECORD(CCR, CR, GC, hasMystery, hasAllItems)
};

struct WatchAds {
  int AC = -1;      // videos for one chest, at most
  int64_t RT = -1;  // what each takes off the time
  RECORD(AC, RT)
};
struct QuickUnlock {
  CurrencyType CUT = CurrencyType::GEMS;
  int A = -1;    // the price of one that sleeps
  int RAPH = 0;  // the price of each hour that a hatching one has left
  RECORD(CUT, A, RAPH)
};
struct UnlockAnotherChest {
  CurrencyType CUT = CurrencyType::GEMS;
  int A = 0;  // the price of one more; 0 for none
  int R = 0;  // of no use to the game
  RECORD(CUT, A, R)
};

// The rules of a chest, as they were when it was won.
struct StaticProperties : ChestContents {
  int64_t UA = -1;  // how long it hatches
  WatchAds WA;
  QuickUnlock QU;
  UnlockAnotherChest UAN;
  RECORD_BESIDE(ChestContents, UA, WA, QU, UAN)
};

struct Slot {
  std::string _id = "NON";
  int I = -1;        // the slot, from 0
  int CHT = -1;      // a ChestType
  int LID = 0;       // the lobby that gave it
  int64_t AAT = 0;   // of no use to the game
  int64_t UAT = -1;  // when it is ready
  int WAC = -1;      // videos watched for it
  int ST = -1;       // a ChestState
  int IF = 0;        // 1: the tutorial's
  int RA = 0;        // the place that won it
  int bet = 0;       // there
  StaticProperties SPS;
  int64_t CTM = 0;  // now
  RECORD(_id, I, CHT, LID, AAT, UAT, WAC, ST, IF, RA, bet, SPS, CTM)

  // What it costs to open it now, when it still has that long to hatch.
  int PriceNow(int64_t left) const {
    using Milliseconds::kHour;
    if (ST == int(ChestState::LOCKED)) return SPS.QU.A;
    return int((std::max<int64_t>(0, left) * SPS.QU.RAPH + kHour - 1) / kHour);
  }
};

// Answers GET "/user/gacha/fetch_chest_slot_state".
struct SlotState {
  std::vector<Slot> S;  // only those with a chest, the latest last
  int MS = 0;           // slots that the player may fill
  int PUC = 0;          // chests that may hatch at once
  int64_t PCSET = 0;    // the end of the rented slot; 0 for none
  RECORD(S, MS, PUC, PCSET)
};
struct FetchSlotResponse {
  SlotState SS;
  int64_t CTM = 0;  // now
  RECORD(SS, CTM)
};

// Answers the start of a chest and a video for it.
struct ChangedSlot {
  Slot S;
  RECORD(S)
};

// One chest of the store.
struct RewardData : ChestContents {
  int A = 0;   // its price in gems
  int A2 = 0;  // that of one more right after it
  RECORD_BESIDE(ChestContents, A, A2)
};
struct PurchasableChestData {
  std::string ID;
  std::string N;  // "Pro", "Master" or "Supreme"
  RewardData P;
  RECORD(ID, N, P)
};
struct StoreChestsConfig {
  std::vector<PurchasableChestData> data;
  int version = -1;
  RECORD(data, version)
};

// Answers the rent of the fourth slot.
struct RentedSlot {
  int64_t CTM = 0;  // now
  int64_t PCSET = 0;
  RECORD(CTM, PCSET)
};

// The bodies of the requests; all values are texts.
struct ChestRequest {
  std::string chestId;
  RECORD(chestId)
};
struct ChestVideo {
  std::string chestId;
  // The slot's `WAC` when the video began. One that the server has counted before, with its answer lost, can
  // be told again at any time.
  std::string watched;
  RECORD(chestId, watched)
};
// The phone names what it buys, so that it can ask for it again when the answer gets lost.
struct OneMoreChest {
  std::string chestType, lobbyId, rank, newId{};
  RECORD(chestType, lobbyId, rank, newId)
};
struct BoughtChest {
  std::string chestType;
  std::string chestId;  // of the one bought right before, for the lower price
  std::string newId{};
  RECORD(chestType, chestId, newId)
};
struct SlotRequest {
  std::string type;     // the pack's id
  std::string until{};  // the end of the rent that the player sees, or "0"
  RECORD(type, until)
};
struct GachaFtueState {
  std::string gachaFTUECompletionState;
  RECORD(gachaFTUECompletionState)
};
// For developers: a chest of that lobby, and so much time off one.
struct ChestForDebug {
  std::string userId, lobbyId, rank;
  RECORD(userId, lobbyId, rank)
};
struct TimeForDebug {
  std::string userId, chestId, amount, unit;  // the last one "s", "m" or "h"
  RECORD(userId, chestId, amount, unit)
};

}  // namespace GACHA
