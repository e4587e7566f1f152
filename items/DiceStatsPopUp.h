#pragma once

#include "engine/core/Component.h"
#include "engine/template/Fields.h"

struct EquipmentItemData;

// What dice add at each of their levels, in per cents.
class DiceStatsPopUp : public Component {
 public:
  static void Show(const EquipmentItemData& dice);
  TEMPLATE_FIELDS(levels)

 private:
  std::vector<Ref<SceneObject>> levels;  // each with its number, and "coins", "xp" and "raids"
};
