#include "menu/PopupOrderManager.h"

#include <algorithm>

#include "account/AccountNotices.h"
#include "account/AppNotices.h"
#include "account/UpdateNotices.h"
#include "ads/facade/CPendingRewaredVideoPopUp.h"
#include "app/AppManager.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/PlayerSession.h"
#include "tutorial/TutorialProgress.h"

COMPONENT(PopupOrderManager);

namespace {

std::optional<EPopup> PopupOf(POPUPORDER kind) {
  switch (kind) {
    case POPUPORDER::ForceUpdate:
      return EPopup::FORCE_UPDATE;
    case POPUPORDER::SoftUpdate:
      return EPopup::SOFT_UPDATE;
    case POPUPORDER::WhatsNew:
      return EPopup::WHATS_NEW;
    case POPUPORDER::UnderMaintenance:
      return EPopup::UNDERMANTAINCE;
    case POPUPORDER::refundPopup:
      return EPopup::REFUNDPOPUP;
    case POPUPORDER::rewardedvideoPopup:
      return EPopup::REWARDEDVIDEOPOPUP;
    case POPUPORDER::ChangeLanguage:
      return EPopup::CHANGE_LANGUAGE_POPUP;
    case POPUPORDER::FBLoginReward:
      return EPopup::FB_LOGIN_REWARD;
    case POPUPORDER::FTUELoginWithFbPopUp:
      return EPopup::FTUE_LOGIN_FB_POPUP;
    default:
      return std::nullopt;  // brought by their features
  }
}

bool IsDue(const PopupData& popup) {
  if (popup.active != 1 || !PopupOf(popup.priority)) return false;
  auto app = AppManager::Instance();
  auto& login = OfPlayer<PlayerSession>().loginStreak.data;
  bool isOld = popup.updateInfo && IsOlderVersion(Of<Device>().version, popup.updateInfo->version);
  switch (popup.priority) {
    case POPUPORDER::ForceUpdate:
    case POPUPORDER::SoftUpdate:
      return isOld;
    case POPUPORDER::WhatsNew:
      return popup.updateInfo && !isOld && Of<AppNotices>().PopupAfterUpdate;
    case POPUPORDER::refundPopup:
      return login.showRefundPopup;
    case POPUPORDER::rewardedvideoPopup:
      return OfPlayer<PendingVideoReward>().showRewardVideoPopup;
    case POPUPORDER::FBLoginReward:
      return login.fbLoginReward && login.fbLoginReward->IsFbReward;
    case POPUPORDER::FTUELoginWithFbPopUp:
      return OfPlayer<TutorialProgress>().showFTUEFBLogin;
    case POPUPORDER::ChangeLanguage:  // a guest was asked before the first login
      return !Of<Device>().Protected().GetBool(kLanguageSelected) &&
             app->playerProfile->LoginType != ELoginType::GUEST;
    default:
      return true;
  }
}

}  // namespace

void PopupOrderManager::AddPopupsToList() {
  auto app = AppManager::Instance();
  auto& order = app->GameConfigRef().newPopupOrder.popupOrder;
  popupList.clear();
  auto& maintenance = Of<AppNotices>().appUnderMaintenanceData;
  maintenance.Is_UnderMaintainance = false;
  if (!order) return;
  for (auto& popup : *order) {
    if (popup.priority == POPUPORDER::UnderMaintenance && popup.active == 1) {
      maintenance.Is_UnderMaintainance = true;
      if (popup.underMaintenanceInfo) maintenance.UnderMaintainanceInfo = popup.underMaintenanceInfo->info;
    }
    if (IsDue(popup)) popupList.push_back(popup);
  }
  std::ranges::stable_sort(popupList, {}, &PopupData::orderId);
  isOpen = false;
  ExecutePopupList();
}

void PopupOrderManager::ExecutePopupList() {
  // Whoever has to say where to play hears nothing else before.
  if (Of<AccountNotices>().disconnectedPopupActive) return;
  if (popupList.empty() || isOpen) return;
  auto flow = ScreenFlow::Instance();
  EPopup first = *PopupOf(popupList.front().priority);
  isOpen = flow->ShowPopup(first) || flow->IsCurrentActivePop(first);  // from an earlier list, perhaps
}

void PopupOrderManager::HideAllPopupsFromTheList() {
  popupList.clear();
  isOpen = false;
  ScreenFlow::Instance()->RemoveAllActivePopups();
}

void PopupOrderManager::OnClosed(POPUPORDER kind) {
  if (!isOpen || popupList.empty() || popupList.front().priority != kind) return;
  isOpen = false;
  popupList.erase(popupList.begin());
  ExecutePopupList();
}
