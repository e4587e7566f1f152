#pragma once

#include <string>

#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

namespace GACHA {
struct PurchasableChestData;
}  // namespace GACHA
struct ChestClaim;
struct ChestSlotUnlockPack;
struct CRestErrorResponse;
struct OpenChestResponse;

// What chests and the treasure event ask of the server. The answers lie in `OfPlayer<ChestSlots>()`,
// `OfPlayer<StoreChests>()` and `OfPlayer<TreasureOffer>()`. What was in a chest is revealed by itself, and
// whoever has too few gems for something is led to more.
class ChestRequests : public WholeRun<ChestRequests> {
 public:
  // There is news of the slots, or a request for one of them has ended, well or not.
  Event<> onSlots;
  void FetchSlotData();

  // A chest in a slot, by its id. Nothing else is asked for it until the answer has come.
  void UnlockChest(const std::string& chestId);
  void OpenChest(const std::string& chestId);  // free when it is ready, else for its price of now
  // Tells whether the player has rented it.
  void PurchaseSlot(const ChestSlotUnlockPack& pack, HandlerOf<bool> answered);

  // Each of these begins with a video. One that was watched is kept on the device until the server has
  // booked it.
  void WatchAdForParallelUnlock(const std::string& chestId);
  void AskToReduceTimeOfSlotChest(const std::string& chestId);
  // For the mystery card of an opened chest, whose reveal shows it, and opens once more if it was closed.
  void WatchAdForMysteryCard(const OpenChestResponse& opened, HandlerOf<> failed);

  // The chests of the store.
  void GetStoreChestsConfig(HandlerOf<> known = {});
  void PurchaseChestFromStore(const GACHA::PurchasableChestData& chest, HandlerOf<> failed = {});

  // Another one like the chest that was just opened, won or bought, for the lower price.
  void OpenOneMore(const OpenChestResponse& opened, HandlerOf<> failed = {});

  void UpdateGachaFTUECompletionState(bool isFinished);
  void GetTreasureIAPData();
  // The first gift of the treasure event. Tells whether the player has it; the row is new either way.
  void ClaimTreasure(HandlerOf<bool> answered);
  Event<> onTreasure;

  // For developers.
  void AssignChestForDebug();
  void ReduceTimeForDebug(const std::string& chestId, int seconds);

 private:
  void OnStart() override;
  void OnPlayer();
  void OnSocket(SOCKET_STATE state);

  // As long as the server owes the player something.
  void AskAgainLater();

  // False while the chest is waited for already.
  bool Begin(const std::string& chestId);
  void End(const std::string& chestId);
  void OnSlotFailed(const std::string& chestId, const CRestErrorResponse& reply);
  void Collect(const std::string& chestId, int price);
  // A chest that is bought and opened at once, without a slot.
  struct Offer;
  template <class Wish>
  void BuyChest(const char* path, Wish wish, const Offer& offer, HandlerOf<> failed);

  void WatchVideo(const ChestClaim& claim, const std::string& key, HandlerOf<> failed = {});
  void SendOpenClaims();
  void SendNext(const std::string& chestId);
  void Send(const ChestClaim& claim);
  void SendMysteryCard(const ChestClaim& claim, HandlerOf<> failed = {});
};
