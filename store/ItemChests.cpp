/*
 * Offers, below an item, the store's chests as long as that item still needs cards. A redraw comes
 * from an item that the purchase view reports, or from the handler given to the chest request.
 * Either may come first, since Show reads both the flag and the stored configuration anew.
 */
#include "store/ItemChests.h"

#include "app/OfPlayer.h"
#include "chests/ChestLook.h"
#include "chests/ChestRequests.h"
#include "chests/StoreChests.h"
#include "engine/template/Templates.h"
#include "items/EquipmentDataRoot.h"
#include "items/UIProChestPurchaseView.h"
#include "store/UIPurchasableChest.h"

COMPONENT(ItemChest);
COMPONENT(ItemChests);

void ItemChest::OnCreate() {
  Get<Button>()->onClick += {this, [this] { UIPurchasableChestInfoPopup::Show(chest); }};
}

void ItemChest::Show(const GACHA::PurchasableChestData& shown) {
  chest = shown;
  chestIcon->SetArt("chests/" + ChestLook(chest.N));
  textPurchaseCost->Set(std::to_string(chest.P.A));
}

void ItemChests::OnCreate() {
  Get<UIProChestPurchaseView>()->onItem += {this, [this](const EquipmentItemData& item) {
                                              needsCards = item.CardsForNext() > 0;
                                              Show();
                                            }};
  if (auto requests = ChestRequests::Instance())
    requests->GetStoreChestsConfig(Handler(this, &ItemChests::Show));
}

void ItemChests::Show() {
  auto& chests = OfPlayer<StoreChests>().storeChestsConfig.data;
  chestParent->SetShown(needsCards && !chests.empty());
  for (size_t i = 0; i < chests.size(); ++i) {
    // Children are used again by their position: with two there and three chests, only i = 2 makes
    // a copy.
    if (i == chestParent->ChildCount()) Of<Templates>().Copy("ItemChest", *chestParent);
    chestParent->Child(i)->Get<ItemChest>()->Show(chests[i]);
  }
}
