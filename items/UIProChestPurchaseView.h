/*
 * Keeps the kind and id of an item rather than the item itself, so that each drawing looks it up
 * anew. Open is the way in from outside, and the private part runs from the engine's hooks and the
 * handlers that OnCreate attaches.
 */
#pragma once

#include "app/GenericEconomyHeaderController.h"
#include "items/CardCell.h"
#include "items/DicePowers.h"

// An item, large: what it can do and what makes it stronger. Below it the store shows the chests that its
// cards come from.
class UIProChestPurchaseView : public Component {
 public:
  static void Open(EquipmentItemType kind, int id);
  Event<const EquipmentItemData&> onItem;  // it is shown, or shown anew
  TEMPLATE_FIELDS(header, stage, thing, headerText, rays, cardPreview, podium, textRarity, mLevelNumber,
                  textCardLevel, timeLeft, Btn_PlayAnim, Btn_DiceStats, powers, about, aboutText,
                  mLevelProgress, aboutCards, unlocks, unlocksAt, buttons, btnEquip, inUse, btnOffer,
                  offerWord, price, sparkles, btnBack)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void Show();
  void ShowWhatItIs(const EquipmentItemData& item);
  void ShowWayToMore(const EquipmentItemData& item);
  void ShowButtons(const EquipmentItemData& item);
  void Take(ItemOffer offer, WaitingButton& by);
  void BtnAct_PlayVfx();
  void SetOffVFX();
  void Open_DiceStats();
  void OnUpgraded(EquipmentItemType of, int which);
  void OnScreen(int screen);

  EquipmentItemType kind{};
  int id = 0;
  // Whether a chest was being revealed on the frame before; OnFrame needs it to notice the end.
  bool wasRevealing = false;
  // The button behind the last request. It isn't reset after the answer, so it means something
  // only while the item is among those asked for.
  Ref<WaitingButton> tapped;

  Ref<GenericEconomyHeaderController> header;
  Ref<::Text> headerText, textRarity, textCardLevel, aboutText, aboutCards, offerWord;
  Ref<Image> rays, podium;
  Ref<CardPreview> cardPreview;
  Ref<DicePowers> powers;
  Ref<CardProgress> mLevelProgress;
  Ref<OfferLabel> timeLeft, unlocksAt, price;
  Ref<SceneObject> stage, thing, mLevelNumber, about, unlocks, buttons, inUse;
  Ref<Button> Btn_PlayAnim, Btn_DiceStats, btnBack;
  Ref<WaitingButton> btnEquip, btnOffer;
  Ref<Particles> sparkles;
};
