/*
 * Takes a goal and leads the player to where it can be done: building, a part of the city, a
 * popup, or the menu with the right screen or lobby asked for. GoToGoal chooses by the goal's type
 * and stops first if the player is offline.
 */
#include "rewards/GoalRoads.h"

#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "engine/Device.h"
#include "match/rules/GameTypes.h"
#include "menu/CurrencyWays.h"
#include "menu/InsufficientPopups.h"
#include "menu/MenuPlans.h"
#include "net/PlayerProfile.h"
#include "rewards/DailyGoalsData.h"

namespace {

void GoBuilding() {
  auto map = MapAPIController::Instance();
  if (map->areAllBusinessesFinished()) return ToastManager::Instance()->ShowToast("All business Complete!");
  auto business = map->GetCurOrMaxBusinessUserData();
  // The business is loaded if the player's bricks pay for at least one unit of it. With too few
  // bricks, or no current business, the popup about missing bricks appears.
  if (business && business->GetTotalUpgradebleUnit(ThePlayer().bricks) > 0)
    return MapDownloadController::Instance()->LoadBusinessScene();
  InsufficientPopup::Show(InsufficientCurrencyType::Bricks, popuplistForInsufficient::lobby);
}

// The map shows what was asked for in place of the goals.
void GoToCity(Options way) {
  if (IsIn(EScene::Map)) ScreenFlow::Instance()->ShowPrevScreen();
  CurrencyWays::Go(way);
}

void GoPlaying(const Goal& goal) {
  bool isPrivate = goal.gameType == int(EGameType::PRIVATE);
  auto mode = isPrivate ? EKey::PWF_DEFAULT_MODE : EKey::ONLINE_DEFAULT_MODE;
  // Stored before the menu is opened, under separate keys for private and online games.
  Of<Device>().Protected().Set(NameOf(mode), goal.mode);
  MenuPlans plans{.isAtOnce = true};
  if (isPrivate) plans.lobby = EMenuUI::GOTOPWF;
  // Just 2 and 4 players have a lobby of their own here. An online goal for any other number keeps
  // the default of the plans.
  if (goal.gameType == int(EGameType::ONLINE) && goal.players == 2) plans.lobby = EMenuUI::GOTOONLINE2P;
  if (goal.gameType == int(EGameType::ONLINE) && goal.players == 4) plans.lobby = EMenuUI::GOTOONLINE4P;
  CurrencyWays::GoToMenu(plans);
}

}  // namespace

void GoToGoal(const Goal& goal) {
  if (TellIfOffline()) return;
  switch (GoalType(goal.type)) {
    using enum GoalType;
    case Build:
    case BuildMore:
      return GoBuilding();
    case Bank:
      return GoToCity(Options::BankCollection);
    case Raid:
    case Ship:
      return GoToCity(Options::RaidNeighbours);
    case Police:
      return void(ScreenFlow::Instance()->ShowPopup(EPopup::POLICEHIRE_POPUP));
    case Video:
    case MoreVideos:
      return CurrencyWays::GoToMenu({.openFreerewards = true, .isAtOnce = true});
    case Spin:
    case MoreSpins:
      return CurrencyWays::GoToMenu({.openSpinWheel = true, .isAtOnce = true});
    // Any type without a road of its own, even an unknown number, is taken as a goal to be reached
    // by playing.
    default:
      return GoPlaying(goal);
  }
}
