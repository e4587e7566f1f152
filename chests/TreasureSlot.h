#pragma once

#include "chests/TreasureOffer.h"
#include "engine/ui/Button.h"

// One gift of the treasure event. Only the first one in the row can be taken.
class TreasureSlot : public Component {
 public:
  void SetSlotData(const ActiveSlot& slot);
  // Its place in the row, from 0. Whoever comes to the first one opens.
  void SetPlace(int place);
  // It was taken: only its tick is to be seen.
  void SlotCollected();
  void SetWaiting(bool isWaiting);
  Money Gift() const { return MoneyOf(gift); }
  Event<> onFreeClaim, onLocked;
  TEMPLATE_FIELDS(tile, rays, badge, number, box, chest, rewards, freeButton, lockedButton, lockIcon,
                  collectedTickMarck)

 private:
  void OnCreate() override;
  void ShowLocked();

  TreasureValue gift;
  Ref<Image> tile, badge, box, chest;
  Ref<::Text> number;
  std::vector<Ref<SceneObject>> rewards;  // coins, gems and energy
  Ref<Button> freeButton, lockedButton;
  Ref<SceneObject> rays, lockIcon, collectedTickMarck;
};
