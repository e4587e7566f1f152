/*
 * Shows one popup for whoever misses the server, and tries again on their behalf. Both Show
 * functions go through OpenFor, which adds the caller's handlers to the open popup, and only the
 * call that made it chooses the words. Outside a running match, OnRetry closes it once the network
 * is reachable and calls the `again` handlers whose owners still exist; if there are none, it
 * turns to the live connection. OnMainMenu tells the `givesUp` handlers and leaves for the menu.
 */
#include "app/NoInternetPopup.h"

#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ScreenLinker.h"
#include "app/TellIfOffline.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"

COMPONENT(NoInternetPopup);

namespace {

struct Words {
  int cause;
  // Ids for SetTerm, not the words themselves.
  const char *title, *info;
  bool isNotice = false;  // there is nothing to try again
};
// Of any other cause the template speaks: of the connection in general.
constexpr Words kWords[] = {
    {NoInternetPopup::NoBuilding, "680", "681", true},
    {NoInternetPopup::NoMatch, "680", "682"},
    {NoInternetPopup::NoFeature, "680", "683"},
    {NoInternetPopup::NoSignIn, "686", "688"},
    {NoInternetPopup::CityFailed, "977", "689"},
    {NoInternetPopup::CityOffline, "686", "689"},
    {NoInternetPopup::NoRoomForCity, "977", "map.no-room"},
};

}  // namespace

void NoInternetPopup::OnCreate() {
  btnRetry->onClick += {this, &NoInternetPopup::OnRetry};
  btnMenu->onClick += {this, &NoInternetPopup::OnMainMenu};
  btnOk->onClick += {this, &NoInternetPopup::ClosePopup};
}

void NoInternetPopup::Show(EConEnums placement, HandlerOf<> again) {
  if (auto popup = OpenFor(again, {})) popup->SetInfo(placement);
}

void NoInternetPopup::SetInfo(EConEnums placement) {
  using enum EConEnums;
  switch (placement) {
    case OnClickRaidFire:
    case OnClickRevengeList:
    case OnClickRevengeBtn:
      return info->SetTerm("raid.offline");
    case OnLostRaidFire:
      return info->SetTerm("691");
    case OnBusinessReward:
      return;  // the template speaks of the connection in general
    default:
      info->SetTerm("687");
  }
}

void NoInternetPopup::Show(int cause, HandlerOf<> again, HandlerOf<> givesUp) {
  if (auto popup = OpenFor(again, givesUp)) popup->SetInfo(cause);
}

NoInternetPopup* NoInternetPopup::OpenFor(const HandlerOf<>& again, const HandlerOf<>& givesUp) {
  auto flow = ScreenFlow::Instance();
  // Null when the popup was open already, so the open one is looked up separately to take the
  // handlers. If two callers miss the connection, one tap on retry can serve both.
  auto made = flow->ShowPopup<NoInternetPopup>(EPopup::NOINTERNET);
  auto open = flow->Find(EPopup::NOINTERNET);
  if (!open) return nullptr;
  auto popup = open->Get<NoInternetPopup>();
  popup->again += again;
  popup->givesUp += givesUp;
  return made;
}

void NoInternetPopup::SetInfo(int cause) {
  auto words = std::ranges::find(kWords, cause, &Words::cause);
  // The exchange marks a cause as told even when the table doesn't have it: after ConnectionLost,
  // a later NoMatch changes nothing.
  if (std::exchange(isShowing, true) || words == std::end(kWords)) return;
  title->SetTerm(words->title);
  info->SetTerm(words->info);
  btnOk->Object().SetShown(words->isNotice);
  btnRetry->Object().SetShown(!words->isNotice);
  btnMenu->Object().SetShown(!words->isNotice);
}

void NoInternetPopup::ClosePopup() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

void NoInternetPopup::CloseAny() {
  auto flow = ScreenFlow::Instance();
  // closeLastPopup isn't told which popup is meant, so without this check it could close another
  // one.
  if (flow->IsCurrentActivePop(EPopup::NOINTERNET)) flow->closeLastPopup();
}

void NoInternetPopup::OnRetry() {
  if (Get<PopupLinker>()->IsClosing()) return;  // it was tapped twice
  auto connection = InternetReachability::Instance();
  auto flow = ScreenFlow::Instance();
  // In a match, except on its result screen, the popup hands over to NoInternetRetry before the
  // network is looked at, and `again` isn't called.
  if (IsIn(EScene::Ludo) && !flow->IsOn(EGameScreens::ONLINE_RESULT)) {
    ClosePopup();
    flow->ShowPopup(EPopup::NoInternetRetry);
    return;
  }
  if (!connection->IsReachable()) {
    // Unusable while the panel shakes, so that further taps can't start a second shake on top.
    btnRetry->SetUsable(false);
    PunchPosition(*panel, {15, 0}, 1, 10).OnDone([this] { btnRetry->SetUsable(true); });
    return;
  }
  ClosePopup();
  // Handlers whose owner is gone must neither run nor count as somebody waiting: when only such
  // ones were left, the live connection is looked at instead.
  again.RemoveIf([](const Entity* who) { return !who; });
  if (!again.IsEmpty()) return again();
  // Nobody is connected before the login.
  if (CBestHttpNetworkManager::Instance()->m_AuthToken.empty()) return;
  // The menu and a match's result go on without the live connection; elsewhere the player waits for it.
  bool goesOn = IsIn(EScene::Menu) || IsIn(EScene::Ludo);
  if (goesOn)
    TellIfOffline();
  else
    WaitIfOffline();
}

void NoInternetPopup::OnMainMenu() {
  givesUp();
  ClosePopup();
  SceneTransition::Instance()->GoToMenu();
}
