/*
 * Shows the reconnecting sign for 20 seconds and then the popup with the choices. Trying again
 * starts that wait anew.
 */
#include "match_ui/NoInternetUIScreen.h"

#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"

COMPONENT(NoInternetUIScreen);

void NoInternetUIScreen::OnCreate() {
  menuBtn->onClick += Handler(this, &NoInternetUIScreen::OnClickMenu);
  // Closing the popup does the same as trying again.
  for (auto& button : {tryBtn, closePopupBtn})
    button->onClick += Handler(this, &NoInternetUIScreen::TryAgain);
}

void NoInternetUIScreen::OnEnable() {
  if (LudoController::Instance()) StartLoading();
}

Routine NoInternetUIScreen::StartLoading() {
  constexpr double kPatience = 20;
  Rconnecting->Show();
  PopUp->Hide();
  co_await Seconds(kPatience);
  Rconnecting->Hide();
  PopUp->Show();
}

void NoInternetUIScreen::TryAgain() {
  // An earlier wait still running would bring the popup back before the new 20 seconds are over.
  StopRoutines();
  StartLoading();
  // A connection that is live already is left alone.
  if (!InternetReachability::Instance()->IsLive()) CSocketHandler::Instance()->StartReconnecting();
}

void NoInternetUIScreen::OnClickMenu() {
  LudoController::Instance()->BackClicked();
}
