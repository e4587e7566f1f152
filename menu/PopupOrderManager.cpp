#include "menu/PopupOrderManager.h"

#include <algorithm>

#include "account/AccountNotices.h"
#include "account/AppNotices.h"
#include "app/AppManager.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "engine/template/Templates.h"

COMPONENT(PopupOrderManager);

namespace {

std::map<POPUPORDER, PopupKind>& Kinds() {
  static std::map<POPUPORDER, PopupKind> kinds;
  return kinds;
}

bool IsDue(const PopupData& entry) {
  auto found = Kinds().find(entry.priority);
  if (found == Kinds().end()) return false;
  const PopupKind& kind = found->second;
  return (entry.active == 1 || kind.evenIfOff) && kind.isDue(entry);
}

}  // namespace

InPopupOrder::InPopupOrder(PopupKind kind) {
  Kinds()[kind.kind] = std::move(kind);
}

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
  using Turn = PopupKind::Turn;
  while (!popupList.empty() && !isOpen) {
    PopupData head = popupList.front();
    const PopupKind& kind = Kinds().at(head.priority);
    Turn turn = kind.turn(head);
    if (turn == Turn::Wait) return;
    isOpen = turn == Turn::Shown || (turn == Turn::Open && Open(kind.popup));
    if (isOpen) return;
    Log::Info("Popup Order : Removing Popup from list : {}", head.name);
    popupList.erase(popupList.begin());
  }
}

bool PopupOrderManager::Open(EPopup popup) {
  auto flow = ScreenFlow::Instance();
  flow->ShowPopup(popup);
  // None was made when it is open already, from an earlier list.
  auto link = flow->Find(popup);
  if (!link) return false;
  auto closed = Handler(this, &PopupOrderManager::OnPopupClosed);
  link->onClosed -= closed;
  link->onClosed += closed;
  return true;
}

void PopupOrderManager::HideAllPopupsFromTheList() {
  popupList.clear();
  isOpen = false;
  ScreenFlow::Instance()->RemoveAllActivePopups();
}

void PopupOrderManager::OnPopupClosed(EPopup popup) {
  if (!popupList.empty() && Kinds().at(popupList.front().priority).popup == popup)
    OnClosed(popupList.front().priority);
}

void PopupOrderManager::OnClosed(POPUPORDER kind) {
  if (!isOpen || popupList.empty() || popupList.front().priority != kind) return;
  isOpen = false;
  popupList.erase(popupList.begin());
  // Not from within: perhaps the whole scene is about to go.
  CallLater(0, &PopupOrderManager::ExecutePopupList);
}
