/*
 * Enters the popup into the popup order, where it is due as long as the player's
 * showRewardVideoPopup is set. Both buttons close it through its PopupLinker, and OnDisable clears
 * the flag, so that it isn't due again.
 */
#include "rewards/CPendingRewaredVideoPopUp.h"

#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"

COMPONENT(CPendingRewaredVideoPopUp);
static const InPopupOrder pending{
    {.kind = POPUPORDER::rewardedvideoPopup,
     .popup = EPopup::REWARDEDVIDEOPOPUP,
     .isDue = [](const PopupData&) { return OfPlayer<PendingVideoReward>().showRewardVideoPopup; }}};

void CPendingRewaredVideoPopUp::OnStart() {
  okayBtn->onClick += Handler(this, &CPendingRewaredVideoPopUp::closePopup);
  closeBtn->onClick += Handler(this, &CPendingRewaredVideoPopUp::closePopup);
}

void CPendingRewaredVideoPopUp::closePopup() {
  // Only asks for the closing; the flag is left to OnDisable, which also runs when no button was
  // pressed.
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

// However it was closed.
void CPendingRewaredVideoPopUp::OnDisable() {
  OfPlayer<PendingVideoReward>().showRewardVideoPopup = false;
}
