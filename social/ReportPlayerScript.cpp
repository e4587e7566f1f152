/*
 * Collects the reasons for a complaint and posts them to the server. `Open` brings up the screen
 * and fills it with the culprit; from then on each change of a toggle decides anew whether the
 * button can be used. Success and the daily limit both end in `End`, which leaves the screen,
 * while other refusals keep it open for another try.
 */
#include "social/ReportPlayerScript.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "net/RestAPI.h"
#include "net/SocketReply.h"
#include "social/ReportRecords.h"
#include "social/Reports.h"

COMPONENT(ReportPlayerScript);

void ReportPlayerScript::Open(const Culprit& culprit) {
  ScreenFlow::Instance()->ShowScreen(EGameScreens::REPORT_PLAYER);
  for (auto& screen : Of<Stage>().All<ReportPlayerScript>()) screen->SetReportPlayerData(culprit);
}

void ReportPlayerScript::OnCreate() {
  for (auto& reason : Reasons()) reason->onChange += {this, [this](bool) { SubmitBtnStatus(); }};
  submitBtn->onClick += Handler(this, &ReportPlayerScript::SubmitReport);
}

void ReportPlayerScript::SetReportPlayerData(const Culprit& culprit) {
  culpritId = culprit.userId;
  Username->Set(culprit.name);
  GetProfileImageByPImg(culprit.pImg, *profileImage);
  ShowFrame(*imgFrame, culprit.frameId);
  // The toggles are cleared without their events, so the button is brought up to date once, by the
  // call below.
  for (auto& reason : Reasons()) reason->SetOnSilently(false);
  SubmitBtnStatus();
}

// At least one reason must be on before a report can be sent.
void ReportPlayerScript::SubmitBtnStatus() {
  submitBtn->SetUsable(std::ranges::any_of(Reasons(), [](auto& reason) { return reason->IsOn(); }));
}

void ReportPlayerScript::SubmitReport() {
  if (TellIfOffline()) return;
  // Blocks a second tap while the request is under way. `SubmitBtnStatus` frees the button again
  // after a refusal or for the next culprit.
  submitBtn->SetUsable(false);
  ReportData report{.culpritId = culpritId,
                    .offensiveName = tglProfileName->IsOn(),
                    .offensiveChat = tglAbusiveChat->IsOn(),
                    .offensiveImage = tglProfilePic->IsOn()};
  // The id is copied, since the screen may have been opened for somebody else before the answer
  // comes. The set it goes into is what disables the report button in the profile popup.
  auto done = [this, id = culpritId](const CRestResponse&) {
    OfPlayer<Reports>().reported.insert(id);
    End("Player has been reported");
  };
  RestAPI::Call(NetworkConstant::reportPlayer, "POST", report, {this, done},
                Handler(this, &ReportPlayerScript::OnRefused));
}

void ReportPlayerScript::OnRefused(const CRestErrorResponse& reply) {
  auto why = FromJson<SocketReply<ReportResponceData>>(reply.Data).data.message;
  // Another try would not help against the limit, so the screen closes. Other refusals keep the
  // chosen reasons and free the button.
  if (why == ReportResponceData::limitReached) return End("You have exceded daily report limit");
  ToastManager::Instance()->ShowToast("Something Went Wrong");
  SubmitBtnStatus();
}

// The player may have left the screen meanwhile.
void ReportPlayerScript::End(const char* message) {
  ToastManager::Instance()->ShowToast(message);
  if (Object().IsActive()) ScreenFlow::Instance()->ShowPrevScreen();
}
