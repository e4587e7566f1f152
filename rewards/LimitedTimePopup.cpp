#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenLinker.h"
#include "app/Unbuilt.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "rewards/LoginCalendar.h"

// The day's login has brought dice that can be played with for a time.
class LimitedTimePopup : public Component {
 public:
  TEMPLATE_FIELDS(inventoryBtn)

 private:
  void OnCreate() override {
    inventoryBtn->onClick += Handler(this, &LimitedTimePopup::OnClick_Inventory);
    Unbuilt("EquipmentDataRoot.GetEquipmentData");  // its name and picture
  }
  // However it was closed.
  void OnDisable() override { OfPlayer<LoginCalendar>().dailyRewardActive = false; }
  void OnClick_Inventory() {
    Get<PopupLinker>()->PopupClose();
    EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTFOOTERBUTTON, int(EMenuScreens::INVENTORY), false);
  }

  Ref<Button> inventoryBtn;
};
COMPONENT(LimitedTimePopup);
