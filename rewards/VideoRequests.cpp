#include "account/LoginManager.h"
#include "app/FailedRequest.h"
#include "app/KeepReply.h"
#include "app/OfPlayer.h"
#include "app/OpenClaims.h"
#include "menu/PopupOrderManager.h"
#include "rewards/CPendingRewaredVideoPopUp.h"
#include "rewards/FreeRewardsScreen.h"
#include "rewards/RewardRequests.h"
#include "rewards/RewardVideos.h"

// The part of RewardRequests that sees to the free gift and the rewards for videos.

namespace {

// A video's reward that the player has earned, until the server has granted it.
struct VideoClaim : CFreeReward {
  static constexpr const char* preference = "openVideoClaims";
  std::string userId;
  RECORD_BESIDE(CFreeReward, userId)
};
using VideoClaims = OpenClaims<VideoClaim>;

void ShowFreeRewards() {
  if (auto screen = FreeRewardsScreen::Instance()) screen->checkforCollectedRewards();
}
void Arrived() {
  OfPlayer<RewardVideos>().sinceTold.Begin();
}

}  // namespace

void RewardRequests::GetFreeRewards() {
  auto told = [this] {
    Arrived();
    ShowFreeRewards();
    SendOpenClaims();
  };
  // Whatever a screen has been waiting for, it can be tapped again.
  auto failed = [this](const CRestErrorResponse& reply) {
    LoginManager::Instance()->AskAgain(reply, Handler(this, &RewardRequests::GetFreeRewards));
    ShowFreeRewards();
    auto screen = FreeRewardsScreen::Instance();
    if (screen && screen->IsActive() && !OfPlayer<RewardVideos>().AreKnown()) TellWhy(reply);
  };
  RestAPI::Call(NetworkConstant::FreeRewards, "GET", KeepReply(this, &RewardVideos::Free_Rewards, told),
                {this, failed});
}

void RewardRequests::SendOpenClaims() {
  auto open = VideoClaims::OfThisPlayer();
  // The live connection may stand before it is known who plays.
  if (open.empty() || std::exchange(OfPlayer<RewardVideos>().areOpenClaimsSent, true)) return;
  for (auto& claim : open) Send(claim, /*isAwaited=*/false);
}

void RewardRequests::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) SendOpenClaims();
}

void RewardRequests::ClaimFreeReward(int slot, const std::string& kind) {
  OfPlayer<RewardVideos>().isClaiming = true;
  ShowFreeRewards();
  CFreeReward claim{kind, slot - 1, OfPlayer<RewardVideos>().Free_Rewards.data.videoReward.day};
  if (kind == FreeRewardsScreen::kVideo) VideoClaims::Keep({claim, {}});
  Send(claim, /*isAwaited=*/true);
}

bool RewardRequests::IsWatched(int video) {
  auto& day = OfPlayer<RewardVideos>().Free_Rewards.data.videoReward.day;
  return std::ranges::any_of(VideoClaims::OfThisPlayer(),
                             [&](auto& claim) { return claim.index == video - 1 && claim.day == day; });
}

void RewardRequests::Send(const CFreeReward& claim, bool isAwaited) {
  auto granted = [claim, isAwaited] {
    OfPlayer<RewardVideos>().isClaiming = false;
    Arrived();
    bool isNews = claim.type != FreeRewardsScreen::kVideo || VideoClaims::Forget({claim, {}});
    if (isNews && isAwaited) FreeRewardsScreen::CollectReward(claim);
    ShowFreeRewards();
    if (!isNews || isAwaited) return;
    // It may have been granted before, with the answer lost: then the profile has it already.
    LoginManager::Instance()->GetUserProfile();
    OfPlayer<PendingVideoReward>().showRewardVideoPopup = true;
    if (auto queue = PopupOrderManager::Instance()) queue->AddPopUpToList(POPUPORDER::rewardedvideoPopup);
  };
  auto failed = [this, claim](const CRestErrorResponse& reply) { OnFreeRewardFailed(claim, reply); };
  RestAPI::Call(NetworkConstant::ClaimFreeReward, "POST", claim,
                KeepReply(this, &RewardVideos::Free_Rewards, granted), {this, failed});
}

// The server has said no for good, or it hasn't heard of it, or its answer got lost.
void RewardRequests::OnFreeRewardFailed(const CFreeReward& claim, const CRestErrorResponse& reply) {
  OfPlayer<RewardVideos>().isClaiming = false;
  if (IsRefused(reply))
    VideoClaims::Forget({claim, {}});
  else
    OfPlayer<RewardVideos>().areOpenClaimsSent = false;
  auto screen = FreeRewardsScreen::Instance();
  if (screen && screen->IsActive()) TellWhy(reply);
  bool isUnsure = IsRefused(reply) || !reply.Status;
  if (!isUnsure) return ShowFreeRewards();
  LoginManager::Instance()->GetUserProfile();
  GetFreeRewards();
}

void RewardRequests::FetchFreeRewardAvailability() {
  RestAPI::Call(NetworkConstant::FREE_REWARD_POPUP, "GET",
                KeepReply(this, &RewardVideos::freeRewardInfoData,
                          [] {
                            if (auto queue = PopupOrderManager::Instance())
                              queue->AddPopUpToList(POPUPORDER::FreeRewardPopup);
                          }),
                {});
}
