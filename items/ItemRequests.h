#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

struct EquipmentItemData;
struct EquippedResponse;
struct ItemVideo;
class StoredPictures;
struct UpgradeCard;
enum class EquipmentItemType;
enum class ItemOffer;

// What the player's items ask of the server. The answers lie in `OfPlayer<EquipmentDataRoot>()`. Whoever has
// too little for something is led to more.
class ItemRequests : public WholeRun<ItemRequests> {
 public:
  // There is news of the items, or a request for one has ended, well or not.
  Event<> onItems;
  // The player has it now, or it has reached its next level.
  Event<EquipmentItemType, int> onPurchased, onUpgraded;

  void GetUserInventory();
  // What the item's card offers: its price, the next video, its next level, or to put it on.
  void TakeOffer(ItemOffer offer, EquipmentItemType kind, int id);

 private:
  void OnStart() override;
  void OnPlayer();
  void OnSocket(SOCKET_STATE state);
  void OnReturn();
  // What items look like that are newer than this version of the game.
  void StartPreDownload();

  void PurchaseItem(EquipmentItemType kind, int id);
  void UpgradeDiceCard(EquipmentItemType kind, int id);
  // One that was watched is kept on the device until the server has counted it.
  void WatchVideo(EquipmentItemType kind, int id);
  // Everything that shows what the player wears follows by itself.
  void SelectEquipment(EquipmentItemType kind, int id);

  // False while the item is waited for already.
  bool Begin(EquipmentItemType kind, int id);
  void End(EquipmentItemType kind, int id);
  void Pay(const char* path, EquipmentItemType kind, const EquipmentItemData& item, const UpgradeCard& price,
           std::function<void()> done);
  void SendVideos();
  void Send(const ItemVideo& video);
  static void Wear(const EquippedResponse& chosen);

  std::vector<std::shared_ptr<StoredPictures>> pictures;  // from the asset store
  std::pair<EquipmentItemType, int> upgraded;             // the last one
  double upgradedAt = 0;
  std::map<EquipmentItemType, int> wished;  // to be worn; the answer to an earlier wish may come late
};
