/*
 * Both buttons close this popup through the PopupLinker. The reward's flag and the popup queue are
 * seen to in OnDisable instead, so that they are also right when something other than a button
 * takes the popup away.
 */
#include "ads/facade/CPendingRewaredVideoPopUp.h"

#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"

COMPONENT(CPendingRewaredVideoPopUp);

void CPendingRewaredVideoPopUp::OnStart() {
  okayBtn->onClick += Handler(this, &CPendingRewaredVideoPopUp::closePopup);
  closeBtn->onClick += Handler(this, &CPendingRewaredVideoPopUp::closePopup);
}

void CPendingRewaredVideoPopUp::closePopup() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

// However it was closed.
void CPendingRewaredVideoPopUp::OnDisable() {
  OfPlayer<PendingVideoReward>().showRewardVideoPopup = false;
  if (auto queue = PopupOrderManager::Instance()) queue->OnClosed(POPUPORDER::rewardedvideoPopup);
}
