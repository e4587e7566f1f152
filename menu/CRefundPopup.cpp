/*
 * Puts the refund popup into the popup order, where it is due while the login data has its flag
 * set. Disabling it clears that flag, so the same data doesn't bring it up again.
 */
#include "menu/CRefundPopup.h"

#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerSession.h"

COMPONENT(CRefundPopup);
static const InPopupOrder refund{
    {.kind = POPUPORDER::refundPopup,
     .popup = EPopup::REFUNDPOPUP,
     .isDue = [](const PopupData&) { return OfPlayer<PlayerSession>().loginStreak.data.showRefundPopup; },
     .room = PopupKind::Room::Always}};

void CRefundPopup::OnCreate() {
  OkayBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
}

// However it was closed.
void CRefundPopup::OnDisable() {
  OfPlayer<PlayerSession>().loginStreak.data.showRefundPopup = false;
}
