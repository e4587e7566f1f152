/*
 * Carries the raid traffic between server and player, in both directions. For the player's own
 * raid, RaidNow holds an energy, asks for an opponent and hands over to EnterRaid, which prepares
 * the target and changes the scene; the holds end when that scene is left. For the raids of
 * others, the answers are kept in the shared Raids record, and the popups are queued once the log
 * has arrived. What counts as news rests on the profile's raidPopup flag together with lastTold,
 * the id of the latest raid the player has heard of.
 */
#include "city/raid/RaidRequests.h"

#include <fmt/format.h>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/FtueFSM.h"
#include "app/KeepReply.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/SoundManager.h"
#include "base/Milliseconds.h"
#include "city/City.h"
#include "city/raid/Raids.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"

COMPONENT(RaidRequests);

static constexpr const char* kLastRaid = "LastRaidAttempted";  // when it began

void RaidRequests::OnStart() {
  Of<Scenes>().onChanged += Handler(this, &RaidRequests::OnSceneChange);
  // Each time a player arrives the log is fetched first, because TellOfRaids adds up what is in
  // it.
  LoginManager::Instance()->onPlayer += {this, [this] { GetRaidLog({this, &RaidRequests::TellOfRaids}); }};
}

// --- The player's own ---

// The server has taken the energy if the player has fired; the next profile tells.
void RaidRequests::OnSceneChange(std::string from, std::string) {
  if (from != NameOf(EScene::Raid)) return;
  Of<Purse>().ReleaseWithBalance("raid");
  Of<Purse>().Release(kLoot);
  LoginManager::Instance()->InvokeUserProfile();
}

// Looks for an opponent and enters the raid. While a search is running, another call starts no
// second one; it only takes back an earlier CallOff, and its own `refused` is not kept.
void RaidRequests::RaidNow(std::function<void()> refused) {
  OfPlayer<Raids>().isCalledOff = false;
  if (std::exchange(OfPlayer<Raids>().isRaiding, true)) return;
  // The player's last energy is only seen to go with the shot.
  bool costsEnergy = ThePlayer().energies > 1 && !FtueFSM::IsCurrentState(eFTUEState::RaidFTUEState);
  // With 3 energies one is held at once, before the server answers; with 1, or in the tutorial's
  // raid, none is.
  if (costsEnergy) Of<Purse>().Hold("raid", {.energies = 1});
  // If it doesn't happen it costs nothing.
  auto stay = [refused] {
    OfPlayer<Raids>().isRaiding = false;
    Of<Purse>().Release("raid");
    if (refused) refused();
  };
  auto failed = [stay](const CRestErrorResponse& reply) {
    stay();
    TellWhy(reply);
  };
  // The scene is noted when the search begins, to be compared with the one at the time of the
  // answer.
  auto found = [=, this, from = SceneTransition::Instance()->CurrentScene] {
    bool isHere = SceneTransition::Instance()->CurrentScene == from;
    if (!isHere || OfPlayer<Raids>().isCalledOff) return stay();  // they do something else by now
    // An answer without an opponent is treated like a failed request, with an empty reply to
    // explain it.
    OfPlayer<Raids>().raidOpponentData.data ? EnterRaid() : failed({});
  };
  RestAPI::Call(NetworkConstant::raidfetch, "GET", KeepReply(this, &Raids::raidOpponentData, found),
                {this, failed});
}

void RaidRequests::CallOff() {
  // The request itself runs on; its answer finds this flag and gives the energy back.
  OfPlayer<Raids>().isCalledOff = true;
}

bool RaidRequests::CheckForLastRaidTime() {
  // True from a full day's distance on: 20 hours after the last raid it is false, after 30 true.
  // As the distance is absolute, a stored time that lies a day ahead counts too.
  return std::abs(TheLoop().UtcMilliseconds() - Of<Device>().Protected().GetLong(kLastRaid)) >=
         Milliseconds::kDay;
}

// Needs an opponent in raidOpponentData, which RaidNow has checked. The held energy isn't released
// here but on leaving the raid.
void RaidRequests::EnterRaid() {
  auto& raids = OfPlayer<Raids>();
  raids.isRaiding = false;
  auto& opponent = *raids.raidOpponentData.data;
  // Clears the outcome of the raid before, and sets isRandom back to 1, so the target isn't taken
  // for a revenge.
  raids.userRaidData = {};
  auto& target = raids.userRaidData.data.raidUserProfile;
  target._id = opponent._id;
  target.name = opponent.name;
  target.image = opponent.image;
  target.balance = opponent.bankBalance;
  target.equippedItem = opponent.equippedItem;
  // Counts from entering the raid, whether or not a shot follows.
  Of<Device>().Protected().Set(kLastRaid, TheLoop().UtcMilliseconds());
  SoundManager::Instance()->PauseBackgroundMusic();
  SoundManager::Instance()->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX);  // the ship's horn sounds on
  SceneTransition::Instance()->ChangeScene(EScene::Raid, SceneTransitionType::Wallpaper);
}

void RaidRequests::GetRevengeList(HandlerOf<> then, RestAPI::Failure failed) {
  RestAPI::Call(NetworkConstant::raidrevengelist, "GET", KeepReply(this, &Raids::revenges, std::move(then)),
                std::move(failed));
}

// --- Those of others ---

void RaidRequests::GetRaidLog(HandlerOf<> then) {
  RestAPI::Call(NetworkConstant::metaRaidLog, "GET", KeepReply(this, &Raids::RaidData, std::move(then)), {});
}

void RaidRequests::GetLastRaidSummary() {
  auto found = [this] {
    auto& last = OfPlayer<Raids>().lastRaid.data;
    if (!last) return;
    // Told already, but the server still offers it: report it as read once more and queue nothing.
    // The exchange empties the record first, and the raid it returns lives until HaveRead is done.
    if (last->_id == lastTold.Get()) return HaveRead(std::exchange(last, {})->_id);
    // The log knows whether it was the only one.
    GetRaidLog({this, [] {
                  // Both kinds are queued; their own conditions then choose which one opens.
                  auto queue = PopupOrderManager::Instance();
                  for (auto kind : {POPUPORDER::RaidLog, POPUPORDER::PreviousRaidSummery})
                    if (queue) queue->AddPopUpToList(kind);
                }});
  };
  RestAPI::Call(NetworkConstant::metaLastRaidSummary, "GET", KeepReply(this, &Raids::lastRaid, found), {});
}

bool RaidRequests::AreNews() const {
  auto& raids = OfPlayer<Raids>().RaidData.data.userRaidLogs;
  // Comparing the latest raid is enough, as the log has the latest first and a new raid changes
  // its front.
  bool isTold = !raids.empty() && raids.front()._id == lastTold.Get();
  return ThePlayer().raidPopup && !isTold;
}

void RaidRequests::HaveRead(const std::string& raidId) {
  // An empty id must not replace the last one that was told.
  if (!raidId.empty()) lastTold = raidId;
  RestAPI::Call(NetworkConstant::metaReadRaidSummary, "POST", CReadRaidSummaryData{raidId}, {}, {});
}

// Leaves raidPopup as it is, so a raid that comes later is still news by its different id.
void RaidRequests::HaveSeenAll() {
  auto& raids = OfPlayer<Raids>();
  if (!raids.RaidData.data.userRaidLogs.empty()) lastTold = raids.RaidData.data.userRaidLogs.front()._id;
  raids.lastRaid = {};
}

void RaidRequests::HaveReadAll() {
  auto& raids = OfPlayer<Raids>();
  if (!raids.RaidData.data.userRaidLogs.empty()) HaveRead(raids.RaidData.data.userRaidLogs.front()._id);
  raids.lastRaid = {};
  // AreNews turns false at once, without waiting for another profile.
  ThePlayer().raidPopup = false;
  RestAPI::Call(NetworkConstant::metaRaidLogPopUp, "GET", {}, {});
}

// To the analytics: how often this player was raided, what that cost, and how often the police was there.
Routine RaidRequests::TellOfRaids() {
  // Whether there are any, and how far the bank has grown, comes with answers of their own.
  co_await Until([] { return ThePlayer().IsKnown() && City::GetBankLevel() > 0; });
  // AreNews depends on the profile, so it may only be asked after this wait.
  if (!AreNews()) co_return;
  int taken = 0;
  // Failed raids took nothing and are left out: wins of 300 and 200 beside a failure make 500.
  for (auto& raid : OfPlayer<Raids>().RaidData.data.userRaidLogs)
    if (raid.isRaidWin) taken += raid.raidCoins;
  auto& counts = ThePlayer().analytics;
  int level = City::GetBankLevel();
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::pirate_metagame,
                                   fmt::format("got_raided_{}_{}", level, counts.got_raided), taken);
  if (counts.police_saved != 0)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::police_metagame,
                                     fmt::format("police_saved_{}_{}", level, counts.police_saved));
}
