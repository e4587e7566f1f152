#include "app/NoInternetPopup.h"

#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ScreenLinker.h"
#include "app/TellIfOffline.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"

COMPONENT(NoInternetPopup);

namespace {

struct Cause {
  int code;
  const char *title, *info;
  bool isNotice = false;  // there is nothing to try again
};
// Any other code speaks of the connection in general, as the template does.
constexpr Cause kCauses[] = {
    {100, "680", "681", true},                               // to build, from the result of a match
    {11, "680", "682"},                                      // online matches, private rooms and the city
    {1, "680", "683"},                                       // what else the menu offers
    {14, "686", "688"},                                      // another way of signing in
    {106, "977", "689"},                                     // the city couldn't be fetched
    {107, "686", "689"},       {108, "977", "map.no-room"},  // it came, but can't be stored
};

}  // namespace

void NoInternetPopup::OnCreate() {
  btnRetry->onClick += {this, &NoInternetPopup::OnRetry};
  btnMenu->onClick += {this, &NoInternetPopup::OnMainMenu};
  btnOk->onClick += {this, &NoInternetPopup::ClosePopup};
}

void NoInternetPopup::Show(EConEnums placement, HandlerOf<> again) {
  auto popup = ScreenFlow::Instance()->ShowPopup<NoInternetPopup>(EPopup::NOINTERNET);
  if (!popup) return;
  popup->SetInfo(placement);
  popup->again = std::move(again);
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
  auto popup = ScreenFlow::Instance()->ShowPopup<NoInternetPopup>(EPopup::NOINTERNET);
  if (!popup) return;
  popup->SetInfo(cause);
  popup->again = std::move(again);
  popup->givesUp = std::move(givesUp);
}

void NoInternetPopup::SetInfo(int code) {
  auto cause = std::ranges::find(kCauses, code, &Cause::code);
  if (std::exchange(isShowing, true) || cause == std::end(kCauses)) return;
  title->SetTerm(cause->title);
  info->SetTerm(cause->info);
  btnOk->Object().SetShown(cause->isNotice);
  btnRetry->Object().SetShown(!cause->isNotice);
  btnMenu->Object().SetShown(!cause->isNotice);
}

void NoInternetPopup::ClosePopup() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

void NoInternetPopup::OnRetry() {
  auto connection = InternetReachability::Instance();
  auto flow = ScreenFlow::Instance();
  if (IsIn(EScene::Ludo) && flow->CurrentActiveScreen() != "OnlineResultScreen") {
    ClosePopup();
    flow->ShowPopup(EPopup::NoInternetRetry);
    return;
  }
  if (!connection->IsReachable()) {
    btnRetry->SetUsable(false);
    PunchPosition(*panel, {15, 0}, 1, 10).OnDone([this] { btnRetry->SetUsable(true); });
    return;
  }
  ClosePopup();
  if (again.IsAlive()) return again();
  if (IsIn(EScene::Splash)) return;  // nobody is connected before the login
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
