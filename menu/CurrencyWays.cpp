#include "menu/CurrencyWays.h"

#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "city/City.h"
#include "city/CityPlans.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "city/StarMilestones.h"
#include "match/LastMatch.h"
#include "menu/InsufficientPopups.h"
#include "menu/MainMenuUI.h"
#include "menu/MenuPlans.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "rewards/Goals.h"
#include "rewards/RewardVideos.h"
#include "store/InGameStorePopup.h"

namespace {

constexpr int kLastSmallBank = 5;

void GoToCity(Options way) {
  OfPlayer<CityPlans>().option = way;
  if (IsIn(EScene::Menu)) {
    OfPlayer<MenuPlans>() = {.openCity = true};
    return EventManager::Instance()->ExecuteEvent(EMenuUI::OPENPLANNED);
  }
  if (auto map = MapSceneController::Instance()) return map->OpenPlanned();
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
}

}  // namespace

void CurrencyWays::GoToMenu(const MenuPlans& plans) {
  OfPlayer<MenuPlans>() = plans;
  if (!IsIn(EScene::Menu)) return SceneTransition::Instance()->GoToMenu();
  auto flow = ScreenFlow::Instance();
  if (flow->CurrentActiveScreen() != "MainMenuScreen") flow->ShowScreen(EMenuScreens::MAINMENU);
  EventManager::Instance()->ExecuteEvent(EMenuUI::OPENPLANNED);
}

bool CurrencyWays::CanHaveFreeEnergy() {
  int level = City::GetBankLevel();
  return ThePlayer().energies == 0 && ThePlayer().claimFreeEnergy && level >= 1 && level <= kLastSmallBank;
}

bool CurrencyWays::IsOpen(Options way, InsufficientCurrencyType missing) {
  bool isForCoins = missing == InsufficientCurrencyType::Coins;
  switch (way) {
    case Options::DailyGoal:
      return OfPlayer<Goals>().DailyGoalRewrdAvailable(DailyGoalRewardType(int(CurrencyOf(missing))));
    case Options::StarMilestone:
      return OfPlayer<StarMilestones>().StarMilestoneRewrdAvailable(WordOf(CurrencyOf(missing)));
    case Options::RewardedVideo: {
      auto& videos = OfPlayer<RewardVideos>();
      return videos.AreKnown() && videos.CheckRewardAdsForInsufficientCurrencyPopup(missing);
    }
    case Options::PlayLudo:
      return true;
    case Options::BankCollection:
      return isForCoins && City::BankHavingCoinsToCollect();
    case Options::RaidNeighbours:
      return isForCoins && City::HasBank() && (ThePlayer().energies > 0 || CanHaveFreeEnergy());
  }
  return false;
}

bool CurrencyWays::Go(Options way) {
  bool isFree = way == Options::PlayLudo;  // matches on this device need nobody
  if (!isFree && TellIfOffline()) return false;
  switch (way) {
    case Options::DailyGoal:
      GoToMenu({.openDailyGoals = true});
      break;
    case Options::StarMilestone:
      GoToMenu({.openStarMilestones = true});
      break;
    case Options::RewardedVideo:
      GoToMenu({.openFreerewards = true});
      break;
    case Options::PlayLudo:
      GoToMenu();
      break;
    case Options::BankCollection:
    case Options::RaidNeighbours:
      GoToCity(way);
  }
  return true;
}

bool CurrencyWays::Buy(InsufficientCurrencyType missing) {
  constexpr StoreScreenTabs pages[] = {StoreScreenTabs::Coins, StoreScreenTabs::Gems,
                                       StoreScreenTabs::Energies, StoreScreenTabs::Coins};
  return OpenStore(pages[int(missing)]);
}

bool CurrencyWays::CanBet(int64_t coins) {
  if (Of<Purse>().CanPay({.coins = coins})) return true;
  OfferCoinsFor(coins);
  return false;
}

void CurrencyWays::OfferCoinsFor(int64_t bet) {
  if (IsIn(EScene::Ludo) || TheLastMatch().ledToLobby)
    return InGameStorePopup::Show(GACHA::CurrencyType::COIN, bet);
  InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
}

bool CurrencyWays::OpenStore(StoreScreenTabs page) {
  if (TellIfOffline()) return false;
  auto flow = ScreenFlow::Instance();
  if (IsIn(EScene::Ludo)) {
    using enum GACHA::CurrencyType;
    InGameStorePopup::Show(page == StoreScreenTabs::Gems ? GEMS : COIN);
  } else if (IsIn(EScene::Menu)) {
    MainMenuUI::Instance()->OpenStore(page);
  } else if (IsIn(EScene::Map) && flow->HasScreen(MapScreens::StoreScreen)) {
    flow->ShowScreen(MapScreens::StoreScreen);
    EventManager::Instance()->ExecuteEvent(IapTab::DefaultIndex, int(page));
  } else {
    GoToMenu({.openStore = page});
  }
  return true;
}
