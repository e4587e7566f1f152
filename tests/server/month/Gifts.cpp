/*
 * Collects what a resident is given without playing for it at that moment. TakeGifts goes through
 * the free rewards, the wheel, the treasure, the league and the friends, and then through what the
 * profile announces; CollectGoals sees to the daily goals on its own. Mostly a step asks what is
 * on offer and claims only what is due. Residents without time for videos leave out whatever needs
 * one.
 */
#include "chests/TreasureData.h"
#include "rewards/DailyGoalsData.h"
#include "rewards/FreeRewards.h"
#include "rewards/LeagueRecords.h"
#include "rewards/SpinRecords.h"
#include "social/ReferAndEarnData.h"
#include "tests/server/month/Resident.h"

// What is given for coming back, for watching and for having done something.

namespace {

constexpr int kRich = 200;  // gems, of those who pay for an easier goal
constexpr const char* kSwapPrice = "5";

void TakeFreeRewards(Resident& who) {
  auto offered = who.See<FreeRewards_Data>(NetworkConstant::FreeRewards).videoReward;
  if (offered.freeReward.remainTime == 0)
    who.Post(NetworkConstant::ClaimFreeReward, CFreeReward{"freeReward", -1, ""});
  // The chain is paid in order, so only the first link not yet collected can be claimed. Reaching
  // the end means that all are, and next must not be read then.
  auto next = std::ranges::find(offered.watchReward, false, &WatchReward::collect);
  if (who.habit.hasTimeForVideos && next != offered.watchReward.end() && offered.watchTimeRem == 0)
    who.Post(NetworkConstant::ClaimFreeReward, CFreeReward{"watchReward", next->index, offered.day});
}

// Up to two spins a look: the free one when its waiting time is over, and one for a video while
// swCapAds is above zero.
void TurnWheel(Resident& who) {
  auto own = who.Profile();
  if (own.remSpinTime == 0) who.Post(NetworkConstant::spinWheel, CSpinWheelData{int(TypeOfSpins::FREE), ""});
  if (who.habit.hasTimeForVideos && own.swCapAds > 0)
    who.Post(NetworkConstant::spinWheel, CSpinWheelData{int(TypeOfSpins::RV), RandomId(8)});
}

// The event is there only now and then.
void TakeTreasure(Resident& who) {
  auto treasure = FromJson<TreasureData>(who.Ask("GET", NetworkConstant::treasureEvent));
  // Any status but 200 just ends this step.
  if (who.status != 200 || treasure.AS.empty()) return;
  who.Post(NetworkConstant::treasureClaimEvent, TreasureClaim{treasure.CS.CSL});
}

void CollectFromLeague(Resident& who) {
  using enum ESocketCallType;
  // All prizes go into a single claim; without any, nothing is sent.
  LeagueClaim claim;
  for (auto& reward : FromJson<PlayerLeagueReward>(who.Emit(LeagueRewards)).leagueRewards)
    claim.leagueRewardsArray.push_back(reward.id);
  if (claim.leagueRewardsArray.empty()) return;
  who.Emit(ClaimLeagueRewards, ToTree(claim));
  EXPECT_EQ(who.status, 200) << "the league's prizes of " << who.habit.name;
}

void CollectForFriends(Resident& who) {
  Json list = who.Offered("GET", NetworkConstant::referrals_list, {});
  for (auto& referral : list.Items())
    who.Post(NetworkConstant::claim_referral_reward, CClaimReferReward{referral["RID"].Text()});
}

}  // namespace

void TakeGifts(Resident& who) {
  TakeFreeRewards(who);
  TurnWheel(who);
  TakeTreasure(who);
  CollectFromLeague(who);
  CollectForFriends(who);
  // Read after the steps above, so that it includes what they changed.
  auto own = who.Profile();
  if (own.claimFreeEnergy) who.Offered("POST", NetworkConstant::claim_free_energy_rewards, {});
  if (who.Offered("GET", NetworkConstant::FREE_REWARD_POPUP, {}).Int() > 0)
    who.Offered("POST", NetworkConstant::FREE_REWARD_CLAIM, {});
  if (own.dailyKills >= who.config.killchest.maxkills) who.Offered("GET", NetworkConstant::killReward, {});
}

void CollectGoals(Resident& who) {
  auto goals = who.See<DailyGoals>(NetworkConstant::getCurrentGoals).dailyGoals.goals;
  for (size_t place = 0; place < goals.size(); ++place) {
    // A goal is addressed by its place in the list, and its id is sent along as the one that was
    // seen there.
    Goal& goal = goals[place];
    std::string at = std::to_string(place), seen = std::to_string(goal.id);
    bool isEnergy = goal.rewards.type == int(DailyGoalRewardType::Energy);
    // Energy is claimed as soon as the player is below the maximum, even by one.
    bool hasRoom = !isEnergy || who.Profile().energies < who.config.start.maxenergy;
    bool isReached = goal.targetAchieved >= goal.target, isHard = goal.difficulty == 2;
    // A hard goal still open is swapped for 5 gems by whoever has 200 or more. The next line then
    // skips it, as the goal at hand wasn't reached.
    if (!isReached && isHard && who.Profile().gems >= kRich)
      who.Post(NetworkConstant::updateGoal, CUpdateGoal{at, "1", kSwapPrice, seen});
    if (!isReached || goal.goalClaimed || !hasRoom) continue;
    who.Post(NetworkConstant::claimGoalRewards, CGoalData{at, seen});
    // Only after the claim is the goal replaced, this time at a price of 0; the other way round
    // its reward would no longer be at that place.
    who.Post(NetworkConstant::updateGoal, CUpdateGoal{at, "1", "0", seen});
  }
}
