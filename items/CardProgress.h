#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

struct EquipmentItemData;

// How many of an item's cards the player has, of those that its next step takes.
class CardProgress : public Component {
 public:
  void Show(const EquipmentItemData& item);
  // Begins without those that were just won, and fills up with them.
  void FillUp(int won);
  TEMPLATE_FIELDS(filling, cardIcon, textCardCount)

 private:
  void ShowCount(float cards);

  int count = 0, needed = 0;
  Ref<Image> filling, cardIcon;
  Ref<::Text> textCardCount;
};
