/*
 * Claims free energy and then carries on with whatever the player lacked it for. The wish is kept
 * in FreeEnergy while the request runs; a success sets a flag and asks for the profile, whose
 * arrival triggers the follow-up. OnStart also ties logins, the socket and the claim event to
 * their handlers, which keeps the daily calendar and the free spin's clock up to date.
 */
#include "rewards/RewardRequests.h"

#include "account/LoginCalendar.h"
#include "account/LoginManager.h"
#include "account/PlayerSession.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FailedRequest.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "city/CityRequests.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/ShieldPopup.h"
#include "engine/template/Templates.h"
#include "menu/CurrencyWays.h"
#include "net/CSocketHandler.h"
#include "net/PlayerProfile.h"
#include "rewards/FreeEnergy.h"
#include "rewards/SpinWheelManager.h"

COMPONENT(RewardRequests);

namespace {
void SayThereIsNone() {
  ToastManager::Instance()->ShowToast("Free Energy is not Available");
}
}  // namespace

void RewardRequests::OnStart() {
  auto login = LoginManager::Instance();
  login->onPlayer +=
      {this, [this] {
         OfPlayer<LoginCalendar>().SetDailyRewardData(OfPlayer<PlayerSession>().loginStreak.data);
         GetFreeRewards();
       }};
  login->onProfile += Handler(this, &RewardRequests::afterCollectingFreeEnergy);
  // The wheel counts the profile's remSpinTime down from this moment, so each new profile has to
  // restart the clock.
  login->onProfile += {this, [] { OfPlayer<FreeSpin>().sinceTold.Begin(); }};
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &RewardRequests::OnSocket);
  EventManager::Instance()->RegisterEvent(EClientEvent::CLAIM_FREE_ENERGY,
                                          Handler(this, &RewardRequests::ClaimFreeEnergyRewards));
}

// --- Free energy ---

void RewardRequests::ClaimFreeEnergyRewards(std::string performAction) {
  if (TellIfOffline()) return;
  auto& energy = OfPlayer<FreeEnergy>();
  // Stored before the check below, so a second tap during a request changes what happens
  // afterwards without sending another.
  energy.actionToDO = std::move(performAction);
  if (energy.isOnItsWay) return;
  if (!ThePlayer().claimFreeEnergy) {
    if (ThePlayer().energies == 0) return SayThereIsNone();
    // It has come already, though the answer was lost.
    energy.FreeEnergyRewardsSuccess = true;
    return afterCollectingFreeEnergy();
  }
  energy.isOnItsWay = true;
  RestAPI::Call(NetworkConstant::claim_free_energy_rewards, "POST",
                Handler(this, &RewardRequests::OnFreeEnergy), Handler(this, &RewardRequests::OnNoFreeEnergy));
}

// The server has credited it; the profile brings the new balance.
void RewardRequests::OnFreeEnergy(const CRestResponse&) {
  OfPlayer<FreeEnergy>().FreeEnergyRewardsSuccess = true;
  // isOnItsWay stays set until the profile has come, which keeps a second claim from going out in
  // between.
  LoginManager::Instance()->GetUserProfile();
}

void RewardRequests::OnNoFreeEnergy(const CRestErrorResponse& reply) {
  OfPlayer<FreeEnergy>().isOnItsWay = false;
  // Only a refusal is told to the player. Other failures go to the log, and since isOnItsWay is
  // cleared, the claim can be tried again.
  if (IsRefused(reply)) return SayThereIsNone();
  Log::Warning("free energy wasn't claimed: {} {}", reply.Status, reply.Problem);
}

void RewardRequests::afterCollectingFreeEnergy() {
  auto& energy = OfPlayer<FreeEnergy>();
  // This runs on each profile, so the flag is read and cleared in one step: a profile that follows
  // no claim returns here.
  if (!std::exchange(energy.FreeEnergyRewardsSuccess, false)) return;
  energy.isOnItsWay = false;
  auto flow = ScreenFlow::Instance();
  // Whoever has closed the popup that led there stays.
  bool isWaiting = flow->IsCurrentActivePop(EPopup::INSUFFICIENT);
  if (isWaiting) flow->closeLastPopup();
  std::string action = std::exchange(energy.actionToDO, "");
  if (action == "gotocity" && isWaiting) CurrencyWays::Go(Options::BankCollection);
  if (action == "gotoship" && isWaiting) CurrencyWays::Go(Options::RaidNeighbours);
  if (action == "raid" && flow->IsOn(MapScreens::ShipPopup)) RaidRequests::Instance()->RaidNow();
  if (action == "collect") CityRequests::Instance()->ClaimMoneyFromBank();
  auto police = action == "hirepolice" ? flow->Find(EPopup::POLICEHIRE_POPUP) : nullptr;
  // The popup is looked for only if that was the wish. If it isn't found, nobody is hired and the
  // energy stays unspent.
  if (police) police->Get<ShieldPopup>()->HirePolice();
}
