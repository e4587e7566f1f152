#pragma once

#include "chests/CardPreview.h"
#include "engine/ui/Button.h"

struct EquipmentItemData;
enum class EquipmentItemType;

// What the foot of an item's card says: one thing only.
enum class ItemOffer {
  Cards,     // collected, of those that it takes
  Lobby,     // where its first cards are won
  Price,     // a tap buys it
  Videos,    // a tap watches the next one
  Upgrade,   // a tap makes it stronger
  Maxed,     // it can't become stronger
  TimeLeft,  // it is only lent
  Use,       // a tap puts it on
  InUse
};

// The card of an item, in any size: among the items, in the store, out of a chest.
//
//   auto card = Of<Templates>().Copy<CardCell>("CardCell", *list);
//   card->Show(EquipmentItemType::DICE, item);
//   card->onOffer += Handler(this, &PanelEquipment::TakeOffer);
class CardCell : public Component {
 public:
  // Again whenever the item may have changed.
  void Show(EquipmentItemType kind, const EquipmentItemData& item);
  // As it comes out of a chest: with so many of its cards, and nothing at its foot to tap.
  void ShowWon(EquipmentItemType kind, const EquipmentItemData& item, int cards);

  static ItemOffer OfferOf(const EquipmentItemData& item, bool isWorn);
  // Whether the player wears it now.
  static bool IsWorn(EquipmentItemType kind, int id);

  Event<ItemOffer> onOffer;  // its foot: Price, Videos, Upgrade or Use
  Event<> onClick;           // all the rest of it
  TEMPLATE_FIELDS(halo, body, imageCard, cardPreview, textName, mLevelNumber, textCardLevel, objInUse, mLock,
                  won, textWon, mLevelProgress, filling, cardIcon, textCardCount, foot, plate, mark, icon,
                  textOffer)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void ShowLook(EquipmentItemType kind, const EquipmentItemData& item, bool isWorn);
  void ShowOffer(const EquipmentItemData& item);
  void ShowCards(int count, int needed);
  void ShowTimeLeft();

  ItemOffer offer = ItemOffer::Cards;
  double ends = 0;  // when what is lent goes back
  Ref<Image> halo, imageCard, filling, cardIcon, plate, mark, icon;
  Ref<CardPreview> cardPreview;
  Ref<Button> body, foot;
  Ref<::Text> textName, textCardLevel, textWon, textCardCount, textOffer;
  Ref<SceneObject> mLevelNumber, objInUse, mLock, won, mLevelProgress;
};
