// What LoginManager asks of the server for the city: raids, shields, the bank and its stars.

#include <fmt/format.h>

#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/SoundManager.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "city/StarMilestoneClaim.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "net/InternetReachability.h"
#include "net/KeepReply.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"

namespace {

constexpr const char* kWentWrong = "Something Went Wrong";
constexpr double kCoinsFly = 2;  // seconds until a collected bank has come to its end on the screen
// Seconds from the star's start until the notification about stars is looked for.
constexpr double kStarsLand = 1.25;

// No step is on as long as there is no tutorial.
bool IsInTutorial(eFTUEState) {
  Unbuilt("FtueFSM.IsCurrentState");
  return false;
}

// How often this player was raided, what that cost, and how often the police was there.
void TellOfRaids() {
  auto app = AppManager::Instance();
  // Only raids marked isRaidWin count: 300 and 50 with the mark and 200 without it give 350. The
  // log is what GetRaidLog last brought, and an empty one gives 0.
  int taken = 0;
  for (auto& raid : app->RaidData.data.userRaidLogs)
    if (raid.isRaidWin) taken += raid.raidCoins;
  auto& counts = app->playerProfile->analytics;
  int level = app->GetBankLevel();
  Unbuilt(fmt::format("FirebaseAnalyticEvents.LogEvent pirate_metagame got_raided_{}_{} {}", level,
                      counts.got_raided, taken)
              .c_str());
  if (counts.police_saved != 0)
    Unbuilt(
        fmt::format("FirebaseAnalyticEvents.FireMetaGameTrackingEvents police_metagame police_saved_{}_{}",
                    level, counts.police_saved)
            .c_str());
}

// The player may try the step of the tutorial again in which a shield is hired.
void ResetPoliceTutorial() {
  if (IsInTutorial(eFTUEState::PoliceHireState)) Unbuilt("FTUEState.SetClickCount");
}

}  // namespace

void LoginManager::RaidNow() {
  // A second tap while the opponent is still being fetched does nothing. EnterRaid and OnNoRaid
  // clear the flag, so every way out of the request has to lead through one of them.
  if (std::exchange(isRaiding, true)) return;
  PlayerProfile& profile = *AppManager::Instance()->playerProfile;
  // With 5 energies the raid costs 1; with 1 or none, or in the tutorial's raid, it costs 0 and
  // nothing is held. The amount is held under the name "raid", by which OnNoRaid gives it back;
  // EnterRaid leaves it held as the scene changes.
  raidEnergy = profile.energies > 1 && !IsInTutorial(eFTUEState::RaidFTUEState) ? 1 : 0;
  if (raidEnergy) Of<Purse>().Hold("raid", {.energies = raidEnergy});
  RestAPI::Call(NetworkConstant::raidfetch, "GET",
                KeepReply(this, &AppManager::raidOpponentData, [this] { EnterRaid(); }),
                Handler(this, &LoginManager::OnNoRaid));
}

void LoginManager::EnterRaid() {
  auto app = AppManager::Instance();
  // The request can succeed and still bring no opponent. That is handled like a failure, with an
  // empty error, so that the energy comes back too.
  if (!app->raidOpponentData.data) return OnNoRaid({});
  isRaiding = false;
  auto& opponent = *app->raidOpponentData.data;
  // Emptied first, so that nothing of the previous raid is left in the fields that aren't filled
  // below.
  app->userRaidData = {};
  auto& target = app->userRaidData.data.raidUserProfile;
  target._id = opponent._id;
  target.name = opponent.name;
  target.image = opponent.image;
  target.balance = opponent.bankBalance;
  target.equippedItem = opponent.equippedItem;
  Of<Device>().Protected().Set("LastRaidAttempted", TheLoop().UtcMilliseconds());
  SoundManager::Instance()->PauseBackgroundMusic();
  SoundManager::Instance()->StopAllSfx();
  SceneTransition::Instance()->ChangeScene(EScene::Raid, SceneTransitionType::Wallpaper);
}

// The raid doesn't happen, so it costs nothing.
void LoginManager::OnNoRaid(const CRestErrorResponse& reply) {
  // Cleared before the retry is offered, or RaidNow would turn the new try away.
  isRaiding = false;
  raidEnergy = 0;
  Of<Purse>().Release("raid");
  OfferRetry(reply);
}

void LoginManager::GetRaidLog() {
  // TellOfRaids adds up its coins from this reply, so it tells only of what has arrived by then.
  RestAPI::Call(NetworkConstant::metaRaidLog, "GET", KeepReply(this, &AppManager::RaidData),
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::GetLastRaidSummary() {
  RestAPI::Call(NetworkConstant::metaLastRaidSummary, "GET", KeepReply(this, &AppManager::lastRaid),
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::ClaimRaidSummary(const std::string& raidId) {
  RestAPI::Call(NetworkConstant::metaReadRaidSummary, "POST", CReadRaidSummaryData{raidId},
                Handler(this, &LoginManager::Ignore), Handler(this, &LoginManager::Ignored));
}

void LoginManager::SetShields() {
  Unbuilt("ShieldManagement.ActivateParticularShield");
  if (AppManager::Instance()->playerProfile->raidPopup) TellOfRaids();
  Unbuilt("LobbieConfigManager.PopulateLobbies");
}

void LoginManager::UpgradePoliceShield(double profileDelay) {
  // Runs only after the server has agreed. The profile is fetched profileDelay seconds later, a
  // time that the caller chooses.
  auto hired = [this, profileDelay] {
    Unbuilt("FtueFSM.UpdateInnerState");
    Unbuilt("BankController.PlayShieldVfx");
    Unbuilt("MapAPIController.FetchAllSpecialBusinessData");
    CallLater(profileDelay, &LoginManager::GetUserProfile);
  };
  // The tutorial's step is reset on a refusal and also when there is no connection, as ChangeCity
  // calls the last argument in both cases.
  ChangeCity(NetworkConstant::metaUpgradePoliceShield, hired, ResetPoliceTutorial);
}

void LoginManager::UpgradeMaxPoliceShield(double profileDelay) {
  // Nothing is passed for a refusal, so a failed request shows the toast and does no more.
  ChangeCity(NetworkConstant::metaUpgradeMaxPoliceShield,
             [this, profileDelay] { CallLater(profileDelay, &LoginManager::GetUserProfile); });
}

Routine LoginManager::StartCollectionPolice(int stars) {
  co_await Seconds(0.5);
  // Runs apart from this routine: counted from its start, the check comes at 0.5 + 1.25 = 1.75
  // seconds, even if the routine has ended before.
  CallLater(kStarsLand, &LoginManager::CheckStarsNotification);
  if (stars > 0) Unbuilt("StarSystem.UpdateStar");
  if (IsIn(EScene::Map)) Unbuilt("GenericEconomyHeaderController.PlayCollectAnimation");
  // Outside the menu it ends here, without fetching the profile. In the menu the profile is asked
  // for at 0.5 seconds and the milestones are refreshed at 1.
  if (!IsIn(EScene::Menu)) co_return;
  GetUserProfile();
  co_await Seconds(0.5);
  Unbuilt("MainMenuScreen.RefreshStarmilestone");
}

void LoginManager::CheckStarsNotification() {
  Unbuilt("InGameNotifications.CheckFor_StarMileStone");
}

void LoginManager::ClaimMoneyFromBank() {
  auto claimed = [this] {
    Unbuilt("MapAPIController.FetchAllSpecialBusinessData");
    StartCollection();
    Unbuilt("FtueFSM.UpdateInnerState");
    // StartCollection moves the star at 0.5 seconds and looks for the notification at 1.75, so the
    // new profile is asked for at 2, after both.
    CallLater(kCoinsFly, &LoginManager::GetUserProfile);
  };
  ChangeCity(NetworkConstant::metaBankClaimCoins, claimed);
}

// The coins fly to the player's balances, and a star after them.
Routine LoginManager::StartCollection() {
  Unbuilt("GenericEconomyHeaderController.PlayCollectAnimation");
  co_await Seconds(0.5);
  Unbuilt("StarSystem.UpdateStar");
  CallLater(kStarsLand, &LoginManager::CheckStarsNotification);
}

// The common way of the city's purchases and claims: a PUT without a body, then one of the two
// functions. `changed` must be given, since it is called unasked and an empty std::function
// throws; `refused` may be empty.
void LoginManager::ChangeCity(const char* path, std::function<void()> changed,
                              std::function<void()> refused) {
  // The functions are captured by value, because the reply comes after this method has returned.
  auto failed = [this, refused](const CRestErrorResponse& reply) {
    SayWentWrong(reply);
    if (refused) refused();
  };
  // Without a connection no request is made, and `refused` is called right away, before this
  // method returns and without the toast of a failed request.
  if (InternetReachability::Instance()->IsConnectionAvailable(true))
    RestAPI::Call(path, "PUT", {this, [changed](const CRestResponse&) { changed(); }}, {this, failed});
  else if (refused)
    refused();
}

void LoginManager::SayWentWrong(const CRestErrorResponse&) {
  ToastManager::Instance()->ShowToast(kWentWrong);
}

void LoginManager::GetStarMilestoneData(bool refreshMenu) {
  auto found = [this, refreshMenu] {
    Unbuilt("StarMilestoneScreen.UpdateDataAfterDataFetch");
    if (refreshMenu) Unbuilt("MainMenuScreen.RefreshStarmilestone");
    // The profile is asked for only after the milestones have arrived; a failed request ends with
    // the toast and leaves it out.
    InvokeUserProfile(false);
  };
  RestAPI::Call(NetworkConstant::StarMilestone, "GET", KeepReply(this, &AppManager::StarMilestone, found),
                Handler(this, &LoginManager::SayWentWrong));
}

void LoginManager::ClaimStarMilestoneData(int starLevel, int index, bool isBusiness, Vec2 from,
                                          std::function<void(bool)> done) {
  // An index of -1 stands for none and is sent as empty text. Level 3 with -1 and no business
  // gives "3", "", ""; level 3 with index 2 for a business gives "3", "2", "1".
  CCliamStarData claim{std::to_string(starLevel), index == -1 ? "" : std::to_string(index),
                       isBusiness ? "1" : ""};
  auto claimed = [this, isBusiness, from, done](const CRestResponse& reply) {
    if (isBusiness) Of<Device>().Protected().Set("ShowFeedbackForm", true);
    // The zero vector means that there is no place for the reward to fly from; the reply isn't
    // even read then.
    if (from != Vec2()) {
      auto reward = reply.As<StarMilestoneClaimData>().starMilestone;
      Unbuilt("GenericEconomyHeaderController.PlayCollectAnimation");
      Unbuilt(fmt::format("FirebaseAnalyticEvents.GameEconomyTrackingEvent {}_earned {} {}", reward.type,
                          isBusiness ? "business_complete" : "star_milestone", reward.count)
                  .c_str());
    }
    InvokeUserProfile(false);
    // A claimed star milestone changes the list on display, so it is fetched again; a business
    // claim doesn't need that.
    if (!isBusiness) GetStarMilestoneData();
    // Called once the follow-up requests are sent, not when they are answered, so the profile may
    // still be the old one here.
    if (done) done(true);
  };
  // Unlike other failures here it shows no toast; the caller learns of it through `done`, if it
  // gave one.
  auto refused = [done](const CRestErrorResponse&) {
    if (done) done(false);
  };
  RestAPI::Call(NetworkConstant::ClaimStarRewards, "POST", claim, {this, claimed}, {this, refused});
}

void LoginManager::GetBusinessStarData() {
  // Shared by both outcomes, so that the raid summary and the profile are asked for even if the
  // milestones can't be had.
  auto goOn = [this] {
    GetLastRaidSummary();
    InvokeUserProfile(false);
  };
  auto claimAndGoOn = [this, goOn] {
    // The claims are sent before the profile is asked for, but their replies aren't awaited.
    ClaimBusinessStars();
    goOn();
  };
  RestAPI::Call(NetworkConstant::businessstarmilestonedata, "GET",
                KeepReply(this, &AppManager::BussinessStarData, claimAndGoOn),
                {this, [goOn](const CRestErrorResponse&) { goOn(); }});
}

// One reward of each milestone that the city has reached.
void LoginManager::ClaimBusinessStars() {
  auto app = AppManager::Instance();
  for (auto& milestone : app->BussinessStarData.data) {
    // With 5 bStars, a milestone at 5 with one unclaimed reward is claimed and one at 8 is passed
    // over. A milestone whose rewards are all claimed, or which has none, isn't open. The stars
    // are those of the profile known so far, since GetBusinessStarData asks for a new one only
    // afterwards.
    bool isOpen = std::ranges::any_of(milestone.rewards, [](auto& reward) { return !reward.claimed; });
    if (milestone.starLevel > app->playerProfile->bStars || !isOpen) continue;
    RestAPI::Call(NetworkConstant::ClaimStarRewards, "POST",
                  CCliamStarData{std::to_string(milestone.starLevel), "-1", "1"},
                  Handler(this, &LoginManager::Ignore), Handler(this, &LoginManager::Ignored));
  }
}
