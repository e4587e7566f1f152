#pragma once

#include "engine/ui/Image.h"

enum class EquipmentItemType;

// An item as a thing to look at, in any size: <use template="CardPreview"/>. A frame goes round
// the player's own picture.
class CardPreview : public Component {
 public:
  void Show(EquipmentItemType kind, int id);
  // What moves at it, for those that have something; it is still until then.
  void SetVFX(bool on);
  TEMPLATE_FIELDS(face, picture)

 private:
  EquipmentItemType kind{};
  int id = 0;
  Ref<Image> face, picture;
};
