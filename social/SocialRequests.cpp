/*
 * Sends the requests for invitations and warnings, and lays the answers where popups and screens
 * look for them. An arriving profile sets off the question about warnings, and `onKept` of the
 * account deletion sets off the list of referrals. The milestones are fetched when somebody calls
 * for them. Answers that call for a popup also put it into the popup queue, if there is one.
 */
#include "social/SocialRequests.h"

#include "account/AccountDeleteHandler.h"
#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "app/KeepReply.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"
#include "social/Invitations.h"
#include "social/Reports.h"

COMPONENT(SocialRequests);

namespace {
constexpr const char* kAllInvited = "user claimed all milestones slots";
constexpr int kReported = 1;
}  // namespace

void SocialRequests::OnStart() {
  auto login = LoginManager::Instance();
  login->onProfile += Handler(this, &SocialRequests::CheckReportPlayerStatus);
  AccountDeleteHandler::Instance()->onKept += Handler(this, &SocialRequests::GetReferANdEarnReferalListData);
}

void SocialRequests::GetReferANdEarnMilestoneData(HandlerOf<> then) {
  auto found = [then] {
    then();
    auto& invitations = OfPlayer<Invitations>();
    auto& problem = invitations.referAndEarnMilestoneData.data.error;
    // Three outcomes: no error shows the button, the error that all are invited hides it, and any
    // other error leaves it as it was.
    if (!problem.empty() && problem != kAllInvited) return;
    invitations.showReferEarnButton = problem.empty();
  };
  RestAPI::Call(NetworkConstant::referral_milestones, "GET",
                KeepReply(this, &Invitations::referAndEarnMilestoneData, found), {});
}

void SocialRequests::GetReferANdEarnReferalListData() {
  auto found = [] {
    if (auto queue = PopupOrderManager::Instance())
      queue->AddPopUpToList(POPUPORDER::ReferAndEarnRewardPopup);
  };
  RestAPI::Call(NetworkConstant::referrals_list, "GET",
                KeepReply(this, &Invitations::referNEReferalListData, found), {});
}

// The server tells each warning once, and the player may close the game before they have read it.
void SocialRequests::CheckReportPlayerStatus() {
  // Brings back a warning that was received but not yet shown. This comes before the status check,
  // so it does not depend on what the profile says now.
  int unread = Of<Device>().Protected().GetInt(kUnreadWarning);
  if (unread > 0) OfPlayer<Reports>().reportedPlayerData.data.popUpSeen = unread;
  if (ThePlayer().reportedStatus != kReported) return;
  auto told = [](const CRestResponse& reply) {
    // Several profiles can tell of one warning, but only the first question brings it.
    auto warning = FromJson<ReportedPlayerData>(reply.Data);
    // If two profiles arrive, the first answer may say 2 and the second 0. Keeping the 0 would
    // wipe out the warning before it was shown.
    if (warning.data.popUpSeen == 0) return;
    OfPlayer<Reports>().reportedPlayerData = warning;
    // Kept on the device until the popup is created, which deletes it.
    Of<Device>().Protected().Set(kUnreadWarning, warning.data.popUpSeen);
    if (auto queue = PopupOrderManager::Instance()) queue->AddPopUpToList(POPUPORDER::ReportPlayer);
  };
  RestAPI::Call(NetworkConstant::report_popup, "GET", {this, told}, {});
}
