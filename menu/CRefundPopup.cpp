#include "menu/CRefundPopup.h"

#include "app/AppManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerSession.h"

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
  OfPlayer<PlayerSession>().loginStreak.data.showRefundPopup = false;
  if (auto queue = PopupOrderManager::Instance()) queue->OnClosed(POPUPORDER::refundPopup);
}
