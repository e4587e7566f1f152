#include "menu/CRefundPopup.h"

#include "app/AppManager.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"

COMPONENT(CRefundPopup);

void CRefundPopup::OnStart() {
  OkayBtn->onClick += {this, &CRefundPopup::OnOkay};
  if (auto link = Get<PopupLinker>()) link->onBack += {this, &CRefundPopup::OnOkay};
}

void CRefundPopup::OnOkay() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

// However it was closed.
void CRefundPopup::OnDisable() {
  if (auto app = AppManager::Instance(); app && app->loginStreak)
    app->loginStreak->data.showRefundPopup = false;
  if (auto queue = PopupOrderManager::Instance()) queue->OnClosed(POPUPORDER::refundPopup);
}
