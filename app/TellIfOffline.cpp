/*
 * Guards for actions that need the server: both return false while online, otherwise they tell the
 * player by toast or by popup and return true.
 */
#include "app/TellIfOffline.h"

#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "net/InternetReachability.h"

bool TellIfOffline() {
  if (InternetReachability::Instance()->IsOnline()) return false;
  ToastManager::Instance()->ShowConnectionToast(ToastMsgType::Sequential);
  return true;
}

bool WaitIfOffline() {
  auto connection = InternetReachability::Instance();
  if (connection->IsOnline()) return false;
  ScreenFlow::Instance()->ShowPopup(connection->IsLive() ? EPopup::NOINTERNET : EPopup::SOCKET_DISCONNECTED);
  return true;
}
