/*
 * Sells the store's chests for gems, from the shelf and from the popup with their contents. Both
 * hand the chest to a StoreChestButton, which asks ChestRequests for it and then watches the
 * player's progress flag in each frame. That flag is shared by all the buttons, so isAsked marks
 * the one that waits for its end.
 */
#include "store/UIPurchasableChest.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/Price.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "chests/ChestLook.h"
#include "chests/ChestRequests.h"
#include "chests/StoreChests.h"
#include "engine/template/Templates.h"

COMPONENT(StoreChestButton);
COMPONENT(UIPurchasableChest);
COMPONENT(UIPurchasableChestInfoPopup);

// --- Its price ---

void StoreChestButton::OnCreate() {
  Get<Button>()->onClick += Handler(this, &StoreChestButton::Purchase);
}

void StoreChestButton::Offer(const GACHA::PurchasableChestData& offered) {
  chest = offered;
  textPurchaseCost->Set(std::to_string(chest.P.A));
}

void StoreChestButton::OnFrame() {
  textPurchaseCost->SetTint(PriceTint({.gems = chest.P.A}, true));
  bool isWaiting = isAsked && OfPlayer<StoreChests>().isPurchasingChestInProgress;
  Get<WaitingButton>()->SetWaiting(isWaiting);
  // While the flag is up, the button waits. In the first frame after it falls, the exchange clears
  // isAsked and onOver is raised; the next frame finds isAsked false, so it's raised once for each
  // purchase.
  if (!isWaiting && std::exchange(isAsked, false)) onOver();
}

void StoreChestButton::Purchase() {
  // The flag belongs to the player, not to this button, so a tap is also ignored while another
  // chest is being bought.
  if (OfPlayer<StoreChests>().isPurchasingChestInProgress || TellIfOffline()) return;
  isAsked = true;
  ChestRequests::Instance()->PurchaseChestFromStore(chest);
}

// --- On the shelf ---

const char* UIPurchasableChest::GetChestLocalizedName(const std::string& name) {
  return name == "Pro" ? "931" : name == "Master" ? "932" : name == "Supreme" ? "933" : "";
}

void UIPurchasableChest::OnCreate() {
  m_PurchaseInfoButton->onClick += Handler(this, &UIPurchasableChest::PurchaseChestMoreInfo);
}

void UIPurchasableChest::Init(const GACHA::PurchasableChestData& shown) {
  chest = shown;
  std::string look = ChestLook(chest.N);
  face->SetArt(look == "supreme" ? "ui/face-epic" : look == "master" ? "ui/face-rare" : "ui/face-standard");
  chestIcon->SetArt("chests/" + look);
  textChestType->SetTerm(GetChestLocalizedName(chest.N));
  cards->Set("x" + ChestContentsView::GetRangeValue(chest.P.CCR));
  // The position in `sure` is the tier: sure[2] shows only if GC has an entry whose CT is 2, with
  // its CO as the number. The template must therefore list them in the order of the tiers.
  for (size_t tier = 0; tier < sure.size(); ++tier) {
    auto found = std::ranges::find(chest.P.GC, CardTier(tier), &GACHA::GuaranteedRewardInfo::CT);
    sure[tier]->SetShown(found != chest.P.GC.end());
    if (found != chest.P.GC.end()) sure[tier]->GetBelow<::Text>()->Set(std::to_string(found->CO));
  }
  purchaseButton->Offer(chest);
}

void UIPurchasableChest::PurchaseChestMoreInfo() {
  UIPurchasableChestInfoPopup::Show(chest);
}

// --- And looked at ---

void UIPurchasableChestInfoPopup::Show(const GACHA::PurchasableChestData& chest) {
  if (TellIfOffline()) return;
  auto popup = ScreenFlow::Instance()->ShowPopup<UIPurchasableChestInfoPopup>(EPopup::STORE_CHEST);
  if (!popup) return;
  popup->title->SetTerm(ChestName(chest.N));
  popup->m_ChestIcon->SetArt("chests/" + ChestLook(chest.N));
  popup->contents->SetUI(chest.P);
  popup->m_PurchaseButton->Offer(chest);
  // Closes the popup when the request has ended, whatever came of it.
  popup->m_PurchaseButton->onOver += Handler(popup->Get<PopupLinker>(), &PopupLinker::PopupClose);
}
