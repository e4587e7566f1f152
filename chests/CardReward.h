#pragma once

#include <optional>

#include "app/ChestRewards.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Text.h"
#include "items/CardCell.h"

// One reward as a card. It comes with its back to the player and turns over.
class CardReward : public Component {
 public:
  void SetInfo(GACHA::CurrencyType currency, int64_t amount);
  // An item's cards, or the one that only a video reveals.
  void SetInfo(const CardData& reward);
  void TurnOver();

  // An item as its card has left it.
  static EquipmentItemData ItemOf(const CardData& card);

  // What it shows beside money.
  const std::optional<CardData>& Card() const { return card; }
  bool IsMystery() const { return card && card->RC == CardRewardCategory::MysteryCard; }
  bool IsNew() const { return card && card->isNew; }
  // False when that is another item.
  bool TakeIn(const CardReward& repeated);
  // Dice that have the cards for their next level can have it right here.
  void OfferUpgrade();
  TEMPLATE_FIELDS(money, mystery, item, face, icon, rewardValue, type)

 private:
  void OnUpgraded(EquipmentItemType kind, int id);

  std::optional<CardData> card;
  bool isOffering = false;
  Ref<SceneObject> money, mystery;
  Ref<CardCell> item;
  Ref<Image> face, icon;
  Ref<::Text> rewardValue, type;
};
