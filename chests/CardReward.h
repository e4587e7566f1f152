#pragma once

#include "app/Currencies.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Text.h"

struct RevealedThing;

// One reward as a card. It comes with its back to the player and turns over.
class CardReward : public Component {
 public:
  void SetInfo(GACHA::CurrencyType currency, int64_t amount);
  void SetInfo(const RevealedThing& thing);
  void TurnOver() { Get<Animator>()->SetTrigger("Turn"); }
  TEMPLATE_FIELDS(face, icon, rewardValue, type)

 private:
  Ref<Image> face, icon;
  Ref<::Text> rewardValue, type;
};
