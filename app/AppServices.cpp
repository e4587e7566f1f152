// What features ask of the application beyond its start.
#include "app/AppManager.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"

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

void AppManager::SetGamePlayTimers() {
  auto& paces = GameConfigRef().start.gameplaytimers.timerValues;
  size_t which = m_BestHttpNetworkManager->CurrentServerType() == ServerType::Development ? 1 : 0;
  GamePlayTimerValues = which < paces.size() ? paces[which] : TimerValues();
}

RewardPrices AppManager::SelectedLobbyReward() const {
  if (!selectedLobbyData) return {};
  auto& rewards = selectedLobbyData->rewards;
  switch (playerTap ? playerTap->NoOfPlayers : 0) {
    case 2:
      return rewards.twoPlayers;
    case 3:
      return rewards.threePlayers;
    case 4:
      return rewards.fourPlayers;
    default:
      return {};
  }
}

std::string AppManager::GetFBShareLink() const {
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  return server ? server->GetBaseURL() + "/misc/fbshare/" + playerProfile->UserId() + "/" : "";
}

void AppManager::ClaimFreeEnergyRewards() {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  if (!playerProfile->claimFreeEnergy) return Log::Info("Player Don't have Free Energy");
  RestAPI::Call(NetworkConstant::claim_free_energy_rewards, "POST", Handler(this, &AppManager::OnFreeEnergy),
                Handler(this, &AppManager::OnNoFreeEnergy));
}

// The server has credited it; the profile brings the new balance.
void AppManager::OnFreeEnergy(const CRestResponse&) {
  LoginManager::Instance()->GetUserProfile();
}

void AppManager::OnNoFreeEnergy(const CRestErrorResponse& reply) {
  if (reply.Status == 400) return ToastManager::Instance()->ShowToast("Free Energy is not Available");
  Log::Warning("free energy wasn't claimed: {} {}", reply.Status, reply.Problem);
}

void AppManager::ShowErrorToast(int status) {
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  bool isQuiet = status == 200 || status == 201 || status == 1200 || status == 1201;
  if (!server || !server->activeToastMessage || isQuiet) return;
  ToastManager::Instance()->ShowErrorToast(status == 400 ? "BadRequestError 400  :::  400"
                                                         : "Something went wrong  for call " +
                                                               std::to_string(status) + " Request");
}
