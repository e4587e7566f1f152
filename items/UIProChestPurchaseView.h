#pragma once

#include "app/GenericEconomyHeaderController.h"
#include "chests/ChestRecords.h"
#include "items/CardCell.h"
#include "items/DicePowers.h"

// One of the store's chests, small: its look and its price. A tap tells what can be in it, and sells it.
class ItemChest : public Component {
 public:
  void Show(const GACHA::PurchasableChestData& chest);
  TEMPLATE_FIELDS(chestIcon, textPurchaseCost)

 private:
  void OnCreate() override;
  GACHA::PurchasableChestData chest;
  Ref<Image> chestIcon;
  Ref<::Text> textPurchaseCost;
};

// An item, large: what it can do, what makes it stronger, and the chests that its cards come from.
class UIProChestPurchaseView : public Component {
 public:
  static void Open(EquipmentItemType kind, int id);
  TEMPLATE_FIELDS(header, stage, thing, headerText, rays, cardPreview, podium, textRarity, mLevelNumber,
                  textCardLevel, timeLeft, Btn_PlayAnim, Btn_DiceStats, powers, about, aboutText,
                  mLevelProgress, aboutCards, unlocks, unlocksAt, buttons, btnEquip, inUse, btnOffer,
                  offerWord, price, sparkles, chestParent, btnBack)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void Show();
  void ShowWhatItIs(const EquipmentItemData& item);
  void ShowWayToMore(const EquipmentItemData& item);
  void ShowButtons(const EquipmentItemData& item);
  void ShowChests();
  void Take(ItemOffer offer, WaitingButton& by);
  void BtnAct_PlayVfx();
  void SetOffVFX();
  void Open_DiceStats();
  void OnUpgraded(EquipmentItemType of, int which);
  void OnScreen(int screen);

  EquipmentItemType kind{};
  int id = 0;
  bool wasRevealing = false;
  Ref<WaitingButton> tapped;

  Ref<GenericEconomyHeaderController> header;
  Ref<::Text> headerText, textRarity, textCardLevel, aboutText, aboutCards, offerWord;
  Ref<Image> rays, podium;
  Ref<CardPreview> cardPreview;
  Ref<DicePowers> powers;
  Ref<CardProgress> mLevelProgress;
  Ref<OfferLabel> timeLeft, unlocksAt, price;
  Ref<SceneObject> stage, thing, mLevelNumber, about, unlocks, buttons, inUse, chestParent;
  Ref<Button> Btn_PlayAnim, Btn_DiceStats, btnBack;
  Ref<WaitingButton> btnEquip, btnOffer;
  Ref<Particles> sparkles;
};
