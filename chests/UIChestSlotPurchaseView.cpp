/*
 * Lists the rental offers from the config and sends off the one that is tapped. One purchase runs
 * at a time: asked holds the waiting button from the tap on, and is emptied when the answer is no.
 * Success closes the popup instead.
 */
#include "chests/UIChestSlotPurchaseView.h"

#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Price.h"
#include "app/ScreenFlow.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "engine/template/Templates.h"

COMPONENT(ChestSlotElement);
COMPONENT(UIChestSlotPurchaseView);

void ChestSlotElement::StoreData(const ChestSlotUnlockPack& pack, bool isBest) {
  packData = pack;
  daysText->SetTerm("143", {pack.days});
  amountText->Set(std::to_string(pack.gems));
  amountText->SetTint(PriceTint({.gems = pack.gems}, true));
  purchaseBtn->Get<Image>()->SetArt(isBest ? "ui/button-go" : "ui/button-calm");
}

void UIChestSlotPurchaseView::OnCreate() {
  auto& packs = TheConfig().iap.chestSlotUnlockPacks;
  for (auto& pack : packs) {
    auto& offer = *Of<Templates>().Copy<ChestSlotElement>(element, *slotElements);
    // The last pack in the config counts as the best. The addresses can be compared because pack
    // refers into that same list.
    offer.StoreData(pack, &pack == &packs.back());
    offer.purchaseBtn->onClick += {this, [this, &offer] { Purchase(offer); }};
  }
  // It may turn out to be rented, although the answer got lost.
  auto rent = [] { return OfPlayer<ChestSlots>().told.SS.PCSET; };
  // The value of before is taken once, when the popup is made, so news of the slots that leaves
  // the rental unchanged does not close it.
  ChestRequests::Instance()->onSlots += {this, [this, rent, before = rent()] {
                                           if (rent() != before) Get<PopupLinker>()->PopupClose();
                                         }};
}

void UIChestSlotPurchaseView::Purchase(ChestSlotElement& offer) {
  // Also keeps a tap on another offer from sending a second purchase.
  if (asked) return;
  asked = offer.purchaseBtn->Get<WaitingButton>();
  asked->SetWaiting(true);
  // Whoever has too few gems is led to more, away from here.
  if (!Of<Purse>().CanPay({.gems = offer.GetPackData().gems})) Get<PopupLinker>()->PopupClose();
  // Sent with too few gems as well, after the popup was told to close.
  ChestRequests::Instance()->PurchaseSlot(offer.GetPackData(),
                                          Handler(this, &UIChestSlotPurchaseView::OnAnswered));
}

void UIChestSlotPurchaseView::OnAnswered(bool isRented) {
  if (isRented) return Get<PopupLinker>()->PopupClose();
  asked->SetWaiting(false);
  asked = {};
}
