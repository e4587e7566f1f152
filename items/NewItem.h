#pragma once

#include "engine/ui/Button.h"
#include "items/CardPreview.h"

struct EquipmentItemData;

// Greets an item that the player has for the first time: <use template="NewItem" hidden="yes"/>. It falls
// from above, jumps, and the light comes on.
class NewItem : public Component {
 public:
  void Greet(EquipmentItemType kind, const EquipmentItemData& item);
  Event<> onClick;  // the player has seen it
  TEMPLATE_FIELDS(cardPreview, podium, textName, textRarity, area, okBtn)

 private:
  void OnCreate() override;
  Ref<CardPreview> cardPreview;
  Ref<Image> podium;
  Ref<::Text> textName, textRarity;
  Ref<Button> area, okBtn;
};
