#pragma once

#include "chests/ChestRecords.h"
#include "engine/ui/Button.h"

// One of the store's chests, small: its look and its price. A tap tells what can be in it, and sells it.
class ItemChest : public Component {
 public:
  void Show(const GACHA::PurchasableChestData& chest);
  TEMPLATE_FIELDS(chestIcon, textPurchaseCost)

 private:
  void OnCreate() override;
  GACHA::PurchasableChestData chest;
  Ref<Image> chestIcon;
  Ref<::Text> textPurchaseCost;
};

// Below a large item: the chests that its cards come from, as long as it needs any.
class ItemChests : public Component {
 public:
  TEMPLATE_FIELDS(chestParent)

 private:
  void OnCreate() override;
  void Show();

  bool needsCards = false;
  Ref<SceneObject> chestParent;
};
