/*
 * Shows the refund notice when the login data asks for it, and clears both the session's flag and
 * the stored one as the popup goes away.
 */
#include "account/CRefundPopup.h"

#include "account/PlayerSession.h"
#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"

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
  // isDue reads this flag; left set, it would make the popup due again.
  OfPlayer<PlayerSession>().loginStreak.data.showRefundPopup = false;
  Of<Device>().Protected().Set(kUnreadRefund, false);
}
