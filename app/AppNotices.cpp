/*
 * Reads from the configuration whether maintenance is announced and with which words, and from
 * ScreenFlow whether the last popup is the forced update.
 */
#include "app/AppNotices.h"

#include "app/GameConfig.h"
#include "app/ScreenFlow.h"

namespace {

const PopupData* Maintenance() {
  auto notice = TheConfig().newPopupOrder.GetPopupByEnum(POPUPORDER::UnderMaintenance);
  return notice && notice->active == 1 ? notice : nullptr;
}

}  // namespace

bool AppNotices::Is_UnderMaintainance() {
  return Maintenance() != nullptr;
}

std::string AppNotices::UnderMaintainanceInfo() {
  auto notice = Maintenance();
  // An inactive notice, or one without its own info, falls back to this text.
  return notice && notice->underMaintenanceInfo ? notice->underMaintenanceInfo->info : "notices.back-soon";
}

bool AppNotices::IsForceUpdateOn() {
  auto flow = ScreenFlow::Instance();
  auto popup = flow ? flow->GetLastPopup() : nullptr;
  return popup && popup->Object().Is("AppForceUpdatePopUp");
}
