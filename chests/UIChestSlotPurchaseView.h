#pragma once

#include "app/WaitingButton.h"
#include "app/config/StoreConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

// One offer for the fourth place: so many days for so many gems.
class ChestSlotElement : public Component {
 public:
  void StoreData(const ChestSlotUnlockPack& pack, bool isBest);
  const ChestSlotUnlockPack& GetPackData() const { return packData; }
  TEMPLATE_FIELDS(daysText, amountText, purchaseBtn)

 private:
  friend class UIChestSlotPurchaseView;
  ChestSlotUnlockPack packData;
  Ref<::Text> daysText, amountText;
  Ref<Button> purchaseBtn;
};

// The fourth place for chests can be rented for some days.
class UIChestSlotPurchaseView : public Component {
 public:
  TEMPLATE_FIELDS(slotElements, element)

 private:
  void OnCreate() override;
  void Purchase(ChestSlotElement& offer);
  void OnAnswered(bool isRented);

  Ref<SceneObject> slotElements;
  std::string element;  // the template of one offer
  Ref<WaitingButton> asked;
};
