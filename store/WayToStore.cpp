/*
 * Opens a page of the store in the way that the present scene allows, and enters the store among
 * the ways to get a currency that is lacking.
 */
#include "store/WayToStore.h"

#include "app/EventManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "menu/CurrencyWays.h"
#include "menu/MainMenuUI.h"
#include "store/InGameStorePopup.h"

namespace {

void Buy(InsufficientCurrencyType missing) {
  // The missing currency's value is the index, so the order must follow its enum; 0 and 3 both
  // lead to the coins.
  constexpr StoreScreenTabs pages[] = {StoreScreenTabs::Coins, StoreScreenTabs::Gems,
                                       StoreScreenTabs::Energies, StoreScreenTabs::Coins};
  OpenStore(pages[int(missing)]);
}

const InCurrencyWays store{{.way = Options::Store, .go = Buy}};

}  // namespace

void OpenStore(StoreScreenTabs page) {
  auto flow = ScreenFlow::Instance();
  if (IsIn(EScene::Ludo)) {
    using enum GACHA::CurrencyType;
    // Any page but the gems, energies too, opens the coin packs here.
    InGameStorePopup::Show(page == StoreScreenTabs::Gems ? GEMS : COIN);
  } else if (IsIn(EScene::Menu)) {
    MainMenuUI::Instance()->OpenStore(page);
  } else if (IsIn(EScene::Map) && flow->HasScreen(MapScreens::StoreScreen)) {
    flow->ShowScreen(MapScreens::StoreScreen);
    // Comes after ShowScreen, since StoreScreen listens for this event only while it is enabled.
    EventManager::Instance()->ExecuteEvent(IapTab::DefaultIndex, int(page));
  } else {
    CurrencyWays::GoToMenu({.openStore = page});
  }
}
