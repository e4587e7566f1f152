#include "menu/CurrencyWays.h"

#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "city/City.h"
#include "city/CityPlans.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "city/StarMilestones.h"
#include "menu/FeatureButton.h"
#include "menu/MainMenuScreen.h"
#include "menu/MenuPlans.h"
#include "menu/NoInternetPopup.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/Goals.h"
#include "rewards/RewardVideos.h"

namespace {

constexpr int kLastSmallBank = 5;

void GoToCity(Options way) {
  OfPlayer<CityPlans>().option = way;
  if (IsIn(EScene::Menu)) return MainMenuScreen::Instance()->OpenMetaCityFromPromotionPopup();
  if (auto map = MapSceneController::Instance()) return map->OpenPlanned();
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
}

}  // namespace

void CurrencyWays::GoToMenu(const MenuPlans& plans) {
  OfPlayer<MenuPlans>() = plans;
  if (!IsIn(EScene::Menu)) return NoInternetPopup::GoToMenu();
  auto flow = ScreenFlow::Instance();
  if (flow->CurrentActiveScreen() != "MainMenuScreen") flow->ShowScreen(EMenuScreens::MAINMENU);
  MainMenuScreen::Instance()->OpenPlanned();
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
  if (!isFree && !InternetReachability::Instance()->IsConnectionAvailable(true)) return false;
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
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return false;
  constexpr StoreScreenTabs tabs[] = {StoreScreenTabs::Coins, StoreScreenTabs::Gems,
                                      StoreScreenTabs::Energies, StoreScreenTabs::Coins};
  GoToMenu({.openStore = tabs[int(missing)]});
  return true;
}
