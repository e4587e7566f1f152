#pragma once

#include "engine/core/Component.h"
#include "engine/template/Fields.h"
#include "engine/ui/Text.h"

namespace GACHA {
struct ChestContents;
}

// What a chest can hold: how many cards, which of them are sure, and from how much money to how much.
class ChestContentsView : public Component {
 public:
  void SetUI(const GACHA::ChestContents& contents);
  // From the least to the most: "1,000-5,000", or one number when both are the same.
  static std::string GetRangeValue(const std::vector<int>& range);
  TEMPLATE_FIELDS(cardsReward, GauranteedTextObject, GauranteedRewards, currencyRewards)

 private:
  Ref<::Text> cardsReward;
  Ref<SceneObject> GauranteedTextObject;
  std::vector<Ref<SceneObject>> GauranteedRewards;  // rare and epic cards
  std::vector<Ref<SceneObject>> currencyRewards;    // by their CurrencyType
};
