/*
 * Fills and closes the notices about app versions and maintenance, and compares version numbers.
 * The update notice takes its content from the head of the popup queue, so it must be created
 * while its own entry is there. Closing goes through CloseNotice, which closes the popup and then
 * tells the queue which kind has gone.
 */
#include "net/UpdateNotices.h"

#include "app/AppManager.h"
#include "app/ScreenLinker.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/UpdateReward.h"

COMPONENT(AppUpdateNotice);
COMPONENT(AppUnderMaintenance);

// Compares part by part as numbers. Zeros at the end are dropped, so "1.0" and "1.0.0" are equal
// and neither is older, while "1" is older than "1.0.1" because a shorter list that matches so far
// sorts first. A part that doesn't begin with a number counts as 0.
bool IsOlderVersion(const std::string& version, const std::string& than) {
  auto parts = [](const std::string& text) {
    std::vector<int> numbers;
    for (auto& part : Split(text, '.')) numbers.push_back(std::atoi(part.c_str()));
    while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
    return numbers;
  };
  return parts(version) < parts(than);
}

namespace {

void CloseNotice(Component& notice, POPUPORDER kind) {
  notice.Get<PopupLinker>()->CurrentPopupClose(notice.Object());
  if (auto queue = PopupOrderManager::Instance()) queue->OnClosed(kind);
}

}  // namespace

void AppUpdateNotice::OnCreate() {
  auto queue = PopupOrderManager::Instance();
  const PopupData* head = queue ? queue->Head() : nullptr;
  // Without a queue, a head or its update info, the notice still opens, with default values.
  UpdateInfo info = head && head->updateInfo ? *head->updateInfo : UpdateInfo();
  storeLink = info.storeURL;
  appversiondefault->SetTerm("359", {info.version});
  for (auto& note : info.info) {
    Text& line = SceneObject::Make(*notes, "note")->Add<::Text>();
    line.SetStyle("body");
    line.Set("• " + note);
    line.align = TextAlign::Start;
    line.Object().SetSize({notes->Size().x, 60});
  }
  if (updateBtn) updateBtn->onClick += Handler(this, &AppUpdateNotice::OnUpdate);
  if (laterBtn) laterBtn->onClick += Handler(this, &AppUpdateNotice::OnLater);
  ShowReward(info.gems);
  // Only the notice after an update claims the reward. The amount from the queue is shown first
  // and is replaced when the server answers; if the claim fails, it stays.
  if (kind == POPUPORDER::WhatsNew) ClaimReward();
}

void AppUpdateNotice::ShowReward(int gems) {
  if (gemsObj) gemsObj->SetShown(gems > 0);
  if (rewardAmount) rewardAmount->Set("+" + std::to_string(gems));
}

void AppUpdateNotice::OnUpdate() {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  // Set before the store opens, and cleared when the WhatsNew notice is dismissed. The notice
  // itself stays open.
  AppManager::Instance()->PopupAfterUpdate = true;
  Of<Device>().OpenAddress(storeLink);
}

void AppUpdateNotice::OnLater() {
  // Putting off an update leaves the flag alone; only WhatsNew has served its purpose.
  if (kind == POPUPORDER::WhatsNew) AppManager::Instance()->PopupAfterUpdate = false;
  CloseNotice(*this, kind);
}

void AppUpdateNotice::ClaimReward() {
  // The server knows what an update is worth.
  RestAPI::Call(NetworkConstant::claim_app_update_rewards, "POST", Handler(this, &AppUpdateNotice::OnClaimed),
                Handler(this, &AppUpdateNotice::OnNotClaimed));
}

void AppUpdateNotice::OnClaimed(const CRestResponse& reply) {
  ShowReward(reply.As<AppUpdateRewardData>().reward.gems);
}

void AppUnderMaintenance::OnCreate() {
  auto app = AppManager::Instance();
  playerName->Set(app->playerProfile->Name.Get());
  configInfo->Set(app->appUnderMaintenanceData.UnderMaintainanceInfo);
  closeBtn->onClick += Handler(this, &AppUnderMaintenance::OnClose);
}

void AppUnderMaintenance::OnClose() {
  CloseNotice(*this, POPUPORDER::UnderMaintenance);
}
