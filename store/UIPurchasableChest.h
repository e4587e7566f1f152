#pragma once

#include "app/WaitingButton.h"
#include "chests/ChestContentsView.h"
#include "chests/ChestRecords.h"
#include "engine/ui/Button.h"

// The button that buys one of the store's chests for gems.
class StoreChestButton : public Component {
 public:
  void Offer(const GACHA::PurchasableChestData& chest);
  Event<> onOver;  // it has been bought, or not
  TEMPLATE_FIELDS(textPurchaseCost)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void Purchase();

  GACHA::PurchasableChestData chest;
  bool isAsked = false;
  Ref<::Text> textPurchaseCost;
};

// A chest on the store's shelf.
class UIPurchasableChest : public Component {
 public:
  void Init(const GACHA::PurchasableChestData& chest);
  // A shorter name than ChestName, since the shelf is full of chests: a text id, too.
  static const char* GetChestLocalizedName(const std::string& name);
  TEMPLATE_FIELDS(face, chestIcon, textChestType, cards, sure, purchaseButton, m_PurchaseInfoButton)

 private:
  void OnCreate() override;
  void PurchaseChestMoreInfo();

  GACHA::PurchasableChestData chest;
  Ref<Image> face, chestIcon;
  Ref<::Text> textChestType, cards;
  std::vector<Ref<SceneObject>> sure;  // cards that are in it for certain, by their tiers
  Ref<StoreChestButton> purchaseButton;
  Ref<Button> m_PurchaseInfoButton;
};

// All that can be in it.
class UIPurchasableChestInfoPopup : public Component {
 public:
  static void Show(const GACHA::PurchasableChestData& chest);
  TEMPLATE_FIELDS(title, m_ChestIcon, contents, m_PurchaseButton)

 private:
  Ref<::Text> title;
  Ref<Image> m_ChestIcon;
  Ref<ChestContentsView> contents;
  Ref<StoreChestButton> m_PurchaseButton;
};
