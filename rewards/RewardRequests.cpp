#include "rewards/RewardRequests.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/CPendingRewaredVideoPopUp.h"
#include "app/AppManager.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "base/Log.h"
#include "city/CityPlans.h"
#include "city/CityRequests.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/CurrencyWays.h"
#include "menu/PopupOrderManager.h"
#include "net/CSocketHandler.h"
#include "net/FailedRequest.h"
#include "net/InternetReachability.h"
#include "net/KeepReply.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "rewards/FreeEnergy.h"
#include "rewards/Goals.h"
#include "rewards/RewardVideos.h"

COMPONENT(RewardRequests);

namespace {

constexpr const char* kFreeReward = "freeReward";  // the one without a video
constexpr int kRefused = 400;

// Rewards that the player has earned while the server couldn't be told. They outlive a restart.
struct OpenClaims {
  std::vector<CFreeReward> claims;
  RECORD(claims)

  static OpenClaims Load() {
    return FromJson<OpenClaims>(Of<Device>().Protected().GetText(kOpenVideoClaims, "{}"));
  }
  void Save() const { Of<Device>().Protected().Set(kOpenVideoClaims, ToJson(*this)); }
};

void Remember(const CFreeReward& claim) {
  OfPlayer<RewardVideos>().areOpenClaimsSent = false;
  auto open = OpenClaims::Load();
  if (std::ranges::any_of(open.claims, [&](auto& other) { return Same(other, claim); })) return;
  open.claims.push_back(claim);
  open.Save();
}

// False when it wasn't among them.
bool Forget(const CFreeReward& claim) {
  auto open = OpenClaims::Load();
  if (!std::erase_if(open.claims, [&](auto& other) { return Same(other, claim); })) return false;
  open.Save();
  return true;
}

}  // namespace

void RewardRequests::OnStart() {
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &RewardRequests::OnSocket);
}

void RewardRequests::GetFreeRewards(bool openScreen) {
  auto shown = [this, openScreen] {
    if (openScreen) ScreenFlow::Instance()->ShowScreen(EMenuScreens::FREEREWARDS);
    Unbuilt("FreeRewardsScreen.checkforCollectedRewards");
    SendOpenClaims();
  };
  RestAPI::Call(NetworkConstant::FreeRewards, "GET", KeepReply(this, &RewardVideos::Free_Rewards, shown),
                openScreen ? RestAPI::Failure(this, SayWentWrong) : RestAPI::Failure());
}

void RewardRequests::SendOpenClaims() {
  if (std::exchange(OfPlayer<RewardVideos>().areOpenClaimsSent, true)) return;
  for (auto& claim : OpenClaims::Load().claims) ClaimFreeReward(claim.index + 1, claim.type);
}

void RewardRequests::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) SendOpenClaims();
}

void RewardRequests::ClaimFreeReward(int slot, const std::string& kind) {
  CFreeReward claim{kind, slot - 1};
  auto granted = [this, claim] {
    bool wasOpen = Forget(claim);
    if (claim.type == kFreeReward) return Unbuilt("FreeRewardsScreen.ResetRewardFreeRewards");
    if (wasOpen) {
      OfPlayer<PendingVideoReward>().showRewardVideoPopup = true;
      if (auto queue = PopupOrderManager::Instance()) queue->AddPopUpToList(POPUPORDER::rewardedvideoPopup);
    }
    Unbuilt("FreeRewardsScreen.ResetRewardVideoRewards");
  };
  // The server has said no for good, or it hasn't heard of it.
  auto failed = [claim](const CRestErrorResponse& reply) {
    auto& order = AppManager::Instance()->GameConfigRef().newPopupOrder;
    auto notice = order.GetPopupByEnum(POPUPORDER::rewardedvideoPopup);
    if (reply.Status == kRefused)
      Forget(claim);
    else if (notice && notice->active == 1)
      Remember(claim);
  };
  RestAPI::Call(NetworkConstant::ClaimFreeReward, "POST", claim,
                KeepReply(this, &RewardVideos::Free_Rewards, granted), {this, failed});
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

void RewardRequests::ClaimFreeEnergyRewards(const std::string& performAction) {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  if (!AppManager::Instance()->playerProfile->claimFreeEnergy)
    return Log::Info("Player Don't have Free Energy");
  OfPlayer<FreeEnergy>().actionToDO = performAction;
  RestAPI::Call(NetworkConstant::claim_free_energy_rewards, "POST",
                Handler(this, &RewardRequests::OnFreeEnergy), Handler(this, &RewardRequests::OnNoFreeEnergy));
}

// The server has credited it; the profile brings the new balance.
void RewardRequests::OnFreeEnergy(const CRestResponse&) {
  auto& energy = OfPlayer<FreeEnergy>();
  energy.comeFromInsufficintPopup = energy.showFreeEnergyButton = false;
  energy.FreeEnergyRewardsSuccess = true;
  LoginManager::Instance()->GetUserProfile();
}

void RewardRequests::OnNoFreeEnergy(const CRestErrorResponse& reply) {
  if (reply.Status == 400) return ToastManager::Instance()->ShowToast("Free Energy is not Available");
  Log::Warning("free energy wasn't claimed: {} {}", reply.Status, reply.Problem);
}

void RewardRequests::afterCollectingFreeEnergy() {
  auto& energy = OfPlayer<FreeEnergy>();
  if (!std::exchange(energy.FreeEnergyRewardsSuccess, false)) return;
  auto flow = ScreenFlow::Instance();
  if (flow->IsPopActive()) flow->closeLastPopup();
  std::string action = std::exchange(energy.actionToDO, "");
  if (action == "gotocity") CurrencyWays::Go(OfPlayer<CityPlans>().option.value_or(Options::BankCollection));
  if (action == "raid") CityRequests::Instance()->RaidNow();
  if (action == "collect") CityRequests::Instance()->ClaimMoneyFromBank();
}
