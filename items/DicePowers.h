#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

struct EquipmentItemData;

// One power of dice, in twelve parts.
class PowerBar : public Component {
 public:
  // What the next level would add blinks in blue. When it has grown, the new parts jump.
  void Show(int now, int next);
  TEMPLATE_FIELDS(parts, value, more)

 private:
  int shown = -1;
  std::vector<Ref<Image>> parts;
  Ref<::Text> value, more;
};

// What dice add to the coins of the bank, to experience and to raids, and whether they have a trajectory,
// which a catalogue can give them from a level on.
class DicePowers : public Component {
 public:
  // The next level's too, as soon as the player has its cards.
  void Show(const EquipmentItemData& dice);
  TEMPLATE_FIELDS(coins, xp, raids, trajectory, trajectoryMark)

 private:
  Ref<PowerBar> coins, xp, raids;
  Ref<SceneObject> trajectory;
  Ref<Image> trajectoryMark;
};
