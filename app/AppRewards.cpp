// What the application knows of the player's rewards.
#include "app/AppManager.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "base/Log.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/RestAPI.h"

void AppManager::SetDailyRewardData() {
  if (!loginStreak || loginStreak->data.loginReward.empty()) return;
  auto& days = loginStreak->data.loginReward;
  dailyreward.Reward.clear();
  for (auto& day : days) dailyreward.Reward.push_back(day.Reward);
  dailyreward.Day = loginStreak->data.bonusStreak;
  if (dailyreward.Day < 0 || dailyreward.Day >= int(days.size())) return;
  dailyreward.ShowChest = days[size_t(dailyreward.Day)].ShowChest;
  dailyreward.Discard = days[size_t(dailyreward.Day)].Discard;
}

int AppManager::GetBankLevel() const {
  Unbuilt("MapAPIController.bankData");
  return 0;
}

bool AppManager::BankHavingCoinsToCollect() const {
  Unbuilt("MapAPIController.bankData");
  return false;
}

bool AppManager::CanRaidIsPossible() const {
  Unbuilt("MapAPIController.shipData");
  return false;
}

void AppManager::ClaimFreeEnergyRewards(const std::string& performAction) {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  if (!playerProfile->claimFreeEnergy) return Log::Info("Player Don't have Free Energy");
  actionToDO = performAction;
  RestAPI::Call(NetworkConstant::claim_free_energy_rewards, "POST", Handler(this, &AppManager::OnFreeEnergy),
                Handler(this, &AppManager::OnNoFreeEnergy));
}

// The server has credited it; the profile brings the new balance.
void AppManager::OnFreeEnergy(const CRestResponse&) {
  comeFromInsufficintPopup = showFreeEnergyButton = false;
  FreeEnergyRewardsSuccess = true;
  LoginManager::Instance()->GetUserProfile();
}

void AppManager::OnNoFreeEnergy(const CRestErrorResponse& reply) {
  if (reply.Status == 400) return ToastManager::Instance()->ShowToast("Free Energy is not Available");
  Log::Warning("free energy wasn't claimed: {} {}", reply.Status, reply.Problem);
}

void AppManager::afterCollectingFreeEnergy() {
  if (!std::exchange(FreeEnergyRewardsSuccess, false)) return;
  auto flow = ScreenFlow::Instance();
  if (flow->IsPopActive()) return flow->closeLastPopup();
  if (actionToDO == "gotocity") Unbuilt("InsufficientPopup.gotoCity");
}

void AppManager::ShowDiceClaimReward() {
  dailyRewardActive = true;
  Unbuilt("EquipmentDataRoot.GetEquipmentData");  // one that has run out is put down
  Unbuilt("ItemCollectAnimationManager.itemAnimating");
  ScreenFlow::Instance()->ShowPopup(EPopup::LIMITED_TIME_DICE_UNLOCK_POPUP);
}
