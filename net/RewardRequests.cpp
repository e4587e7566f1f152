// What LoginManager asks of the server about goals, rewards, offers, invitations and friends.

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/Unbuilt.h"
#include "engine/Device.h"
#include "menu/PopupOrderManager.h"
#include "net/KeepReply.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "social/Invitations.h"

namespace {

constexpr const char* kFreeReward = "freeReward";  // the one without a video
constexpr const char* kAllInvited = "user claimed all milestones slots";
constexpr int kRefused = 400;

// Rewards that the player has earned while the server couldn't be told. They outlive a restart.
struct OpenClaims {
  std::vector<CFreeReward> claims;
  RECORD(claims)

  static OpenClaims Load() {
    // With nothing stored yet, the empty record gives an empty list.
    return FromJson<OpenClaims>(Of<Device>().Protected().GetText(kOpenVideoClaims, "{}"));
  }
  void Save() const { Of<Device>().Protected().Set(kOpenVideoClaims, ToJson(*this)); }
};

void Remember(const CFreeReward& claim) {
  auto open = OpenClaims::Load();
  // The same claim can fail several times, and again after a restart, but it is kept once.
  if (std::ranges::any_of(open.claims, [&](auto& other) { return Same(other, claim); })) return;
  open.claims.push_back(claim);
  open.Save();
}

// False when it wasn't among them.
bool Forget(const CFreeReward& claim) {
  auto open = OpenClaims::Load();
  // Storage is written only when something was really removed. The result tells ClaimFreeReward
  // whether a reward was granted late or on the first try.
  if (!std::erase_if(open.claims, [&](auto& other) { return Same(other, claim); })) return false;
  open.Save();
  return true;
}

}  // namespace

void LoginManager::GetCurrentGoals() {
  // Reads GoalsData, so it depends on KeepReply having filled that from the answer before it runs.
  auto shown = [] {
    auto app = AppManager::Instance();
    Unbuilt("DailyGoalUI.fetchGoals");
    if (IsIn(EScene::Map) && app->activateGoalPanel) Unbuilt("DailyGoalUI.ActivateDailyGoalPanel");
    for (auto& value : app->GoalsData.data.analytics)
      Unbuilt(("FirebaseAnalyticEvents.LogEvent daily_goal " + value).c_str());
  };
  RestAPI::Call(NetworkConstant::getCurrentGoals, "GET", KeepReply(this, &AppManager::GoalsData, shown),
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::ClaimGoalRewards(int goalId) {
  auto claimed = [this](const CRestResponse& reply) {
    ClaimData claim;
    // The claim was accepted but its answer doesn't say how the goals stand now, so they are
    // fetched afresh.
    if (!ReadJson(reply.Data, claim)) return GetCurrentGoals();
    Unbuilt("DailyGoal.AfterServerCliamSucess");
    auto app = AppManager::Instance();
    // Only the goals and their milestones are taken over; the other parts of GoalsData, such as
    // analytics, stay from the last fetch.
    app->GoalsData.data.dailyGoals = claim.data.dailyGoals.dailyGoals;
    app->GoalsData.data.goalsMilestone = claim.data.dailyGoals.goalsMilestone;
    app->DailyGoalMilestoneData = claim.data.dailyGoalsMilestone;
  };
  RestAPI::Call(NetworkConstant::claimGoalRewards, "POST", CGoalData{std::to_string(goalId)}, {this, claimed},
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::ResetGoalWithID(int goalId, int level, int gems) {
  CUpdateGoal wish{std::to_string(goalId), std::to_string(level), std::to_string(gems)};
  auto replaced = [gems] {
    // The price is booked only after the server has replaced the goal: with gems at 20 the purse
    // changes by -20. Nothing is held while the request is under way, so a refusal has nothing to
    // give back.
    Of<Purse>().Book({.gems = -gems});
    Unbuilt("DailyGoalUI.FetchGoalsAtReplaceCall");
    Unbuilt("ReplaceGoal.increaseWatchcount");
  };
  auto refused = [this](const CRestErrorResponse& reply) {
    SayWentWrong(reply);
    Unbuilt("DailyGoalUI.checkReplaceGoal");
    refreshGoals = true;
  };
  RestAPI::Call(NetworkConstant::updateGoal, "POST", wish, KeepReply(this, &AppManager::GoalsData, replaced),
                {this, refused});
}

void LoginManager::refreshGoalsAndProfile() {
  // Settles the wish that a refused replacement in ResetGoalWithID leaves behind.
  refreshGoals = false;
  GetCurrentGoals();
  GetUserProfile();
}

void LoginManager::GetFreeRewards(bool openScreen) {
  auto shown = [this, openScreen] {
    // The screen opens only after the answer has come, so it has rewards to show.
    if (openScreen) ScreenFlow::Instance()->ShowScreen(EMenuScreens::FREEREWARDS);
    Unbuilt("FreeRewardsScreen.checkforCollectedRewards");
    // The exchange gives the old value: the first answer finds false and goes on to the open
    // claims, later ones find true and stop here.
    if (std::exchange(checkForLocalFreeReward, true)) return;
    // ClaimFreeReward takes a slot counted from 1 and subtracts 1 again: index 2 goes in as slot 3
    // and becomes 2, so it matches the stored claim and can be forgotten. The loop walks its own
    // loaded copy, which changes in storage don't disturb.
    for (auto& claim : OpenClaims::Load().claims) ClaimFreeReward(claim.index + 1, claim.type);
  };
  // A failure is told only to a player who wanted to see the screen; a fetch in the background
  // stays quiet.
  RestAPI::Call(NetworkConstant::FreeRewards, "GET", KeepReply(this, &AppManager::Free_Rewards, shown),
                Handler(this, openScreen ? &LoginManager::SayWentWrong : &LoginManager::Ignored));
}

void LoginManager::ClaimFreeReward(int slot, const std::string& kind) {
  CFreeReward claim{kind, slot - 1};
  auto granted = [this, claim] {
    // Has to come before the return below, so that a granted claim of either kind leaves storage
    // and isn't sent again after a restart.
    bool wasOpen = Forget(claim);
    if (claim.type == kFreeReward) return Unbuilt("FreeRewardsScreen.ResetRewardFreeRewards");
    if (wasOpen) {
      Unbuilt("PopupOrderManager.showRewardVideoPopup");
      if (auto queue = PopupOrderManager::Instance()) queue->AddPopupsToList();
    }
    Unbuilt("FreeRewardsScreen.ResetRewardVideoRewards");
  };
  // The server has said no for good, or it hasn't heard of it.
  auto failed = [claim](const CRestErrorResponse& reply) {
    auto& order = AppManager::Instance()->GameConfigRef().newPopupOrder;
    auto notice = order.GetPopupByEnum(POPUPORDER::rewardedvideoPopup);
    // Status 400 ends the claim. Others, such as 0 for a lost answer or 503, keep it for later,
    // but only while the popup that announces a late reward is active in the config.
    if (reply.Status == kRefused)
      Forget(claim);
    else if (notice && notice->active == 1)
      Remember(claim);
  };
  RestAPI::Call(NetworkConstant::ClaimFreeReward, "POST", claim,
                KeepReply(this, &AppManager::Free_Rewards, granted), {this, failed});
}

void LoginManager::FetchFreeRewardAvailability() {
  // The flag is only set here; the popups are added when the next profile arrives in
  // OnRequestGetUserProfileSuccess.
  RestAPI::Call(NetworkConstant::FREE_REWARD_POPUP, "GET",
                KeepReply(this, &AppManager::freeRewardInfoData, [this] { addPopupsToList = true; }),
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::GetTreasureIAPData() {
  auto found = [this](bool isRunning) {
    iapTreasureIsActive = isRunning;
    if (isRunning) Unbuilt("IAPTreasurePopUp.fetchSlotData");
    Unbuilt("MainMenuScreen.setIAPeventButton");
  };
  // Any failure counts as no event running, so the button is brought up to date either way.
  RestAPI::Call(NetworkConstant::treasureEvent, "GET",
                KeepReply(this, &AppManager::treasureIAPData, [found] { found(true); }),
                {this, [found](const CRestErrorResponse&) { found(false); }});
}

void LoginManager::GetReferANdEarnMilestoneData() {
  auto found = [this] {
    auto& problem = OfPlayer<Invitations>().referAndEarnMilestoneData.data.error;
    // No error shows the button, and the text for "all claimed" hides it. Any other error says
    // nothing about the milestones, so the button stays as it was.
    if (!problem.empty() && problem != kAllInvited) return;
    showReferEarnButton = problem.empty();
    Unbuilt("MainMenuScreen.setReferEarnButton");
  };
  RestAPI::Call(NetworkConstant::referral_milestones, "GET",
                KeepReply(this, &Invitations::referAndEarnMilestoneData, found),
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::GetReferANdEarnReferalListData() {
  auto found = [this] {
    auto& invitations = OfPlayer<Invitations>();
    // An empty list leaves the reward id and the flag untouched.
    if (invitations.referNEReferalListData.data.empty()) return;
    invitations.referRewardId = 0;
    deductReferalReward = true;
  };
  RestAPI::Call(NetworkConstant::referrals_list, "GET",
                KeepReply(this, &Invitations::referNEReferalListData, found),
                Handler(this, &LoginManager::Ignored));
}

void LoginManager::GetGameFriendList() {
  auto found = [](const CRestResponse& reply) {
    RequestData friends;
    // The list is replaced as a whole, and only by an answer that could be read; otherwise the old
    // friends stay.
    if (ReadJson(reply.Data, friends)) AppManager::Instance()->playerProfile->GameFriendsList = friends.data;
  };
  RestAPI::Call(NetworkConstant::gameFriendList, "GET", {this, found},
                Handler(this, &LoginManager::OfferRetry));
}
