#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

struct EquipmentItemData;

// How many of an item's cards the player has, of those that its next step takes.
class CardProgress : public Component {
 public:
  void Show(const EquipmentItemData& item);
  TEMPLATE_FIELDS(filling, cardIcon, textCardCount)

 private:
  Ref<Image> filling, cardIcon;
  Ref<::Text> textCardCount;
};
