/*
 * Tells by its object's name whether the last popup demands an update.
 */
#include "account/AppNotices.h"

#include "app/ScreenFlow.h"

bool AppNotices::IsForceUpdateOn() {
  auto flow = ScreenFlow::Instance();
  auto popup = flow ? flow->GetLastPopup() : nullptr;
  return popup && popup->Object().Is("AppForceUpdatePopUp");
}
