/*
 * Waits for the live connection and offers the ways out one after the other. While enabled it
 * listens to the socket and closes on Connected. resetPopup starts the wait afresh, both on
 * enabling and after a retry that finds the network but no live connection.
 */
#include "app/NoSocketPopup.h"

#include "app/SceneTransition.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"

COMPONENT(NoSocketPopUpFTUE);

void NoSocketPopUpFTUE::OnCreate() {
  Btn_Menu->onClick += Handler(this, &NoSocketPopUpFTUE::OnMainMenu);
  Btn_Retry->onClick += Handler(this, &NoSocketPopUpFTUE::OnTryagain);
}

void NoSocketPopUpFTUE::OnEnable() {
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &NoSocketPopUpFTUE::OnSocket);
  resetPopup();
}

void NoSocketPopUpFTUE::OnDisable() {
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions -= Handler(this, &NoSocketPopUpFTUE::OnSocket);
}

void NoSocketPopUpFTUE::resetPopup() {
  Btn_Menu->Object().Hide();
  Btn_Retry->Object().Hide();
  waiting->Object().Show();
  status->SetTerm("560");
  // The wait before has to end first, or its timers would bring the buttons up too early.
  showButtons.Stop();
  showButtons = ShowButtons();
}

Routine NoSocketPopUpFTUE::ShowButtons() {
  co_await Seconds(menuAfter);
  Btn_Menu->Object().Show();
  // retryAfter counts from the start of the wait: 30 - 8 leaves 22 seconds here.
  co_await Seconds(retryAfter - menuAfter);
  waiting->Object().Hide();
  Btn_Retry->Object().Show();
  status->SetTerm("563");
}

void NoSocketPopUpFTUE::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) Close();
}

void NoSocketPopUpFTUE::OnTryagain() {
  auto connection = InternetReachability::Instance();
  if (connection->IsReachable() && !connection->IsLive()) return resetPopup();
  // Either the connection is live and nothing more is needed, or the network itself is missing and
  // NOINTERNET takes over.
  Close();
  if (!connection->IsReachable()) ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET);
}

void NoSocketPopUpFTUE::OnMainMenu() {
  Close();
  SceneTransition::Instance()->GoToMenu();
}

void NoSocketPopUpFTUE::Close() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}
