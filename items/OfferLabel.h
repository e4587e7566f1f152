#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

struct EquipmentItemData;

// What can be done with an item next: one thing only.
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

// The same as a picture and a word or a number: what it costs, where it is won, how long it stays.
class OfferLabel : public Component {
 public:
  // On a button it is white, on a card brown.
  void Show(ItemOffer offer, const EquipmentItemData& item, bool isOnButton);
  TEMPLATE_FIELDS(icon, textOffer)

 private:
  void OnFrame() override;
  void Put(const std::string& art, const std::string& text);
  void ShowPrice(int currency, int amount);
  void ShowTimeLeft();

  ItemOffer offer = ItemOffer::Cards;
  bool isOnButton = false;
  double ends = 0;  // when what is lent goes back
  Ref<Image> icon;
  Ref<::Text> textOffer;
};
