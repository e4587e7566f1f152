#include "app/TellIfOffline.h"

#include "app/ToastManager.h"
#include "net/InternetReachability.h"

bool TellIfOffline() {
  if (InternetReachability::Instance()->IsConnectionAvailable()) return false;
  ToastManager::Instance()->ShowConnectionToast(ToastMsgType::Sequential);
  return true;
}
