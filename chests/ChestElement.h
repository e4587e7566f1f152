#pragma once

#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

// One place in the row of chests: empty, or with a chest that sleeps, hatches or is ready. The fourth is
// there for rent.
class ChestElement : public Component {
 public:
  // As things stand at that place, from 0. One that awaits a chest looks empty until that has appeared.
  void SetUiState(int place, bool awaitsChest = false);
  // A new chest drops in; one that was there already hops.
  void Appear(bool isNew);
  void SetChosen(bool isChosen) { chosen->SetShown(isChosen); }
  Event<>& OnTap() { return Get<Button>()->onClick; }
  TEMPLATE_FIELDS(chestIcon, shape, offer, light, timer, sparkles, chosen, price, txtTimeRemaining, word)

 private:
  void ShowTimeLeft(int64_t milliseconds);

  Ref<Image> chestIcon;
  Ref<SceneObject> shape, offer, light, timer, sparkles, chosen;
  Ref<::Text> price, txtTimeRemaining, word;
};
