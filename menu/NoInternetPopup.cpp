/*
 * Offers two ways on when the connection is missing. Retry closes the popup once the connection is
 * available and otherwise shakes the panel; the menu button closes it and leaves for the menu,
 * unless the player is there or at the splash screen already.
 */
#include "menu/NoInternetPopup.h"

#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ScreenLinker.h"
#include "app/Unbuilt.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "net/InternetReachability.h"

COMPONENT(NoInternetPopup);

void NoInternetPopup::OnCreate() {
  btnRetry->onClick += {this, &NoInternetPopup::OnRetry};
  btnMenu->onClick += {this, &NoInternetPopup::OnMainMenu};
}

void NoInternetPopup::Show(EConEnums placement) {
  if (auto popup = ScreenFlow::Instance()->ShowPopup<NoInternetPopup>(EPopup::NOINTERNET))
    popup->SetInfo(placement);
}

void NoInternetPopup::SetInfo(EConEnums placement) {
  if (placement > EConEnums::OnClickSplashAppleLogin) return Unbuilt("PlayRaidScreenController");
  info->SetTerm("687");
}

void NoInternetPopup::ClosePopup() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

void NoInternetPopup::OnRetry() {
  if (InternetReachability::Instance()->IsAvailable()) return ClosePopup();
  // Unusable until the shake is done, so that impatient taps don't start several shakes on one
  // panel.
  btnRetry->SetUsable(false);
  PunchPosition(*panel, {15, 0}, 1, 10).OnDone([this] { btnRetry->SetUsable(true); });
}

void NoInternetPopup::OnMainMenu() {
  ClosePopup();
  if (IsIn(EScene::Menu) || IsIn(EScene::Splash)) return;
  // A running match handles the leaving itself through BackClicked; the scene is changed directly
  // only where there is no match.
  if (auto match = LudoController::Instance()) return match->BackClicked();
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
}
