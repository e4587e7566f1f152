#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/template/Fields.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "menu/CurrencyWays.h"
#include "menu/MenuTap.h"

// What the buttons in the economy header lead to. The header itself knows none of it.

// The plus beside a balance: <component type="BuyCurrency" currency="Coins"/>
class BuyCurrency : public Component {
 public:
  TEMPLATE_FIELDS(currency)

 private:
  void OnCreate() override { Get<Button>()->onClick += Handler(this, &BuyCurrency::Buy); }
  void Buy() {
    bool hasWay = IsIn(EScene::Menu) || IsIn(EScene::Map);
    if (hasWay && MayOpen(Needs::Connection)) CurrencyWays::Buy(currency);
  }
  InsufficientCurrencyType currency = InsufficientCurrencyType::Coins;
};
COMPONENT(BuyCurrency);

class SettingsButton : public Component {
  void OnCreate() override { Get<Button>()->onClick += Handler(this, &SettingsButton::Open); }
  void Open() {
    if (IsIn(EScene::Map)) return ScreenFlow::Instance()->ShowScreen(MapScreens::Settings);
    if (MayOpen(Needs::Account, "settings")) ScreenFlow::Instance()->ShowScreen(EMenuScreens::SETTING);
  }
};
COMPONENT(SettingsButton);
