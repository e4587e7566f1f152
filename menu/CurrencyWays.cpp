/*
 * Keeps a table of ways to more currency, which static InCurrencyWays objects fill at startup, and
 * looks each request up in it.
 */
#include "menu/CurrencyWays.h"

#include <map>

#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"

namespace {

std::map<Options, CurrencyWay>& Ways() {
  // Static inside the function, so that it exists whenever the first entry is made, in whatever
  // order the .cpp files are initialised.
  static std::map<Options, CurrencyWay> ways;
  return ways;
}

const InCurrencyWays ludo{{.way = Options::PlayLudo, .go = [](auto) { CurrencyWays::GoToMenu(); }}};

}  // namespace

InCurrencyWays::InCurrencyWays(CurrencyWay way) {
  Ways()[way.way] = std::move(way);
}

bool CurrencyWays::IsOpen(Options way, InsufficientCurrencyType missing) {
  // `at` throws for a way that nobody has entered.
  return Ways().at(way).isOpen(missing);
}

bool CurrencyWays::IsBuilt(Options way) {
  return Ways().at(way).isBuilt();
}

bool CurrencyWays::Go(Options way, InsufficientCurrencyType missing) {
  bool isFree = way == Options::PlayLudo;  // matches on this device need nobody
  if (!isFree && TellIfOffline()) return false;
  Ways().at(way).go(missing);
  return true;
}

void CurrencyWays::GoToMenu(const MenuPlans& plans) {
  // Stored before the scene is checked, since the path from another scene returns on the next
  // line.
  OfPlayer<MenuPlans>() = plans;
  if (!IsIn(EScene::Menu)) return SceneTransition::Instance()->GoToMenu();
  auto flow = ScreenFlow::Instance();
  if (!flow->IsOn(EMenuScreens::MAINMENU)) flow->ShowScreen(EMenuScreens::MAINMENU);
  EventManager::Instance()->ExecuteEvent(EMenuUI::OPENPLANNED);
}
