#pragma once

#include "app/WaitingButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Particles.h"
#include "items/CardPreview.h"
#include "items/CardProgress.h"
#include "items/OfferLabel.h"

enum class EquipmentItemType;

// The card of an item, in any size: among the items, in the store, out of a chest.
//
//   auto card = Of<Templates>().Copy<CardCell>("CardCell", *list);
//   card->Show(EquipmentItemType::DICE, item);
//   card->onOffer += Handler(this, &PanelEquipment::TakeOffer);
class CardCell : public Component {
 public:
  // Again whenever the item may have changed.
  void Show(EquipmentItemType kind, const EquipmentItemData& item);
  // As it comes out of a chest: with so many of its cards, and nothing to tap but its next level, if it has
  // the cards for that and may offer it already.
  void ShowWon(EquipmentItemType kind, const EquipmentItemData& item, int cards, bool mayOffer = false);
  // Its bar fills up with those that were just won.
  void FillUp(int cards) { mLevelProgress->FillUp(cards); }
  // It has just become stronger.
  void Celebrate();

  // Where everybody may use it, whoever it belongs to.
  void ShowFree(EquipmentItemType kind, EquipmentItemData item, bool isChosen);

  static ItemOffer OfferOf(const EquipmentItemData& item, bool isWorn);
  // Whether the player wears it now.
  static bool IsWorn(EquipmentItemType kind, int id);

  Event<ItemOffer> onOffer;  // its foot: Price, Videos, Upgrade or Use
  Event<> onClick;           // all the rest of it
  TEMPLATE_FIELDS(halo, body, imageCard, cardPreview, textName, mLevelNumber, textCardLevel, objInUse, mLock,
                  won, textWon, mLevelProgress, foot, plate, mark, label, sparkles)

 private:
  void OnCreate() override;
  void OnFoot();
  void ShowLook(EquipmentItemType kind, const EquipmentItemData& item, bool isWorn, bool isLocked = false);
  void ShowOffer(const EquipmentItemData& item);

  ItemOffer offer = ItemOffer::Cards;
  Ref<Image> halo, imageCard, plate, mark;
  Ref<CardPreview> cardPreview;
  Ref<CardProgress> mLevelProgress;
  Ref<OfferLabel> label;
  Ref<Button> body;
  Ref<WaitingButton> foot;
  Ref<::Text> textName, textCardLevel, textWon;
  Ref<SceneObject> mLevelNumber, objInUse, mLock, won;
  Ref<Particles> sparkles;
};
