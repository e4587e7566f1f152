#include "social/SocialRequests.h"

#include "account/AccountDeleteHandler.h"
#include "account/LoginManager.h"
#include "app/KeepReply.h"
#include "app/Scenes.h"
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

// The server tells it once, so nobody asks where it can't be shown: the game may be closed there.
void SocialRequests::CheckReportPlayerStatus() {
  if (ThePlayer().reportedStatus != kReported || !IsIn(EScene::Menu)) return;
  auto told = [](const CRestResponse& reply) {
    // Several profiles can tell of one warning, but only the first question brings it.
    auto warning = FromJson<ReportedPlayerData>(reply.Data);
    if (warning.data.popUpSeen == 0) return;
    OfPlayer<Reports>().reportedPlayerData = warning;
    if (auto queue = PopupOrderManager::Instance()) queue->AddPopUpToList(POPUPORDER::ReportPlayer);
  };
  RestAPI::Call(NetworkConstant::report_popup, "GET", {this, told}, {});
}
