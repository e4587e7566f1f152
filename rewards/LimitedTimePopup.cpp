/*
 * Fills a popup with the dice that today's login reward lends: icon, name and duration, all set
 * once in OnCreate from the LoginCalendar. Its one button closes it and leads to the inventory.
 */
#include "account/LoginCalendar.h"
#include "app/ConfiguredWords.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenLinker.h"
#include "app/TimerUtility.h"
#include "engine/template/Templates.h"
#include "items/CardPreview.h"
#include "items/EquipmentDataRoot.h"

// The day's login has brought dice that can be played with for a time.
class LimitedTimePopup : public Component {
 public:
  TEMPLATE_FIELDS(diceIcon, diceName, duration, inventoryBtn)

 private:
  void OnCreate() override {
    inventoryBtn->onClick += Handler(this, &LimitedTimePopup::OnClick_Inventory);
    auto& today = OfPlayer<LoginCalendar>().currentLoginReward;
    auto lent = today ? today->LentDice() : nullptr;
    // Without a reward or lent dice the fields stay as they are. The button is wired before this,
    // so it works either way.
    if (!lent) return;
    diceIcon->Show(EquipmentItemType::DICE, lent->id);
    diceIcon->SetVFX(true);
    if (auto dice = OfPlayer<EquipmentDataRoot>().GetEquipmentOnId(EquipmentItemType::DICE, lent->id))
      diceName->Set(ConfiguredWords(dice->title));
    // The factor is 64 bits wide, so the product is too: a time of 24 gives 86400.
    duration->Set(TimerUtility::GetDuration(lent->time * int64_t(3600)));
  }
  void OnClick_Inventory() {
    Get<PopupLinker>()->PopupClose();
    EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTFOOTERBUTTON, int(EMenuScreens::INVENTORY), false);
  }

  Ref<CardPreview> diceIcon;
  Ref<::Text> diceName, duration;
  Ref<Button> inventoryBtn;
};
COMPONENT(LimitedTimePopup);
