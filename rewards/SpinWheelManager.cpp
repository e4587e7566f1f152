/*
 * Decides which turn of the wheel is on offer, sends it to the server and books what it wins.
 * EarnSpin stores a random number for a watched video, SpinWheelClick sends it along, and the
 * record goes once the server has granted or refused the turn. A granted turn also renews the
 * profile's countdown and the number of videos left, from which Offered makes its next choice.
 */
#include "rewards/SpinWheelManager.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/OpenClaims.h"
#include "base/Cipher.h"
#include "city/City.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/RestAPI.h"
#include "rewards/RewardRequests.h"

namespace {

// A turn that a video has earned, until the server has granted it.
struct EarnedSpin {
  static constexpr const char* preference = "openSpinVideos";
  std::string video;  // its number
  std::string userId;
  RECORD(video, userId)
};
using EarnedSpins = OpenClaims<EarnedSpin>;

// Discarded energy counts as 0, so neither the purse nor the analytics see an amount that the
// player didn't get.
Money Won(const SpinData& spin) {
  auto& reward = spin.reward;
  return {reward.coins, reward.gems, reward.bricks, spin.discardEnergy ? 0 : reward.energies};
}

void CountSpin(TypeOfSpins kind, const Money& won) {
  using enum GACHA::CurrencyType;
  bool isVideo = kind == TypeOfSpins::RV;
  const char* source = isVideo ? "spin_again" : "spin_wheel";
  // Ends as the last positive amount in the loop's order: 100 coins and 2 energies leave 2.
  int64_t last = 0;
  for (auto currency : {COIN, GEMS, BRICKS, ENERGY}) {
    int64_t amount = won[currency];
    if (amount <= 0) continue;
    last = amount;
    std::string key = fmt::format("{}_{}_b{}", source, amount, City::GetBankLevel());
    if (currency == COIN) key += "_" + FirebaseAnalyticEvents::GameEconomyCoinRange(amount);
    if (currency == GEMS) key += "_" + FirebaseAnalyticEvents::GameEconomyGemsRange(amount);
    FirebaseAnalyticEvents::LogEvent(EarnedEventOf(currency), key);
  }
  if (isVideo)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::rewarded_video_complete,
                                     fmt::format("{}_b{}_{}", source, City::GetBankLevel(), last));
}

}  // namespace

int64_t SpinWheelManager::UntilFreeSpin() {
  return OfPlayer<FreeSpin>().sinceTold.Left(ThePlayer().remSpinTime);
}

int SpinWheelManager::VideosLeft() {
  return ThePlayer().swCapAds;
}

void SpinWheelManager::EarnSpin() {
  constexpr int kDigits = 20;
  EarnedSpins::Keep({RandomId(kDigits), {}});
}

bool SpinWheelManager::HasEarnedSpin() {
  return InternetReachability::Instance()->IsOnline() && !EarnedSpins::OfThisPlayer().empty();
}

TypeOfSpins SpinWheelManager::Offered() {
  // The free turn goes first, so a video is offered only while the countdown still runs.
  if (UntilFreeSpin() < 1) return TypeOfSpins::FREE;
  return VideosLeft() >= 1 ? TypeOfSpins::RV : TypeOfSpins::NONE;
}

const std::vector<RValues>& SpinWheelManager::CurrentRewards() {
  // Static, because the function returns a reference that has to outlive the call.
  static const std::vector<RValues> kNone;
  int level = City::GetBankLevel();
  // Both ends belong to the range, and the first set that fits is taken: with 1 to 3, level 3
  // still matches.
  for (auto& set : TheConfig().spinWheelConfigNew.REWARDS)
    if (set.blevel.min <= level && level <= set.blevel.max) return set.rvalues;
  return kNone;
}

// What the wheel will bring isn't known yet: its first prize stands for the amount.
void SpinWheelManager::CountVideo() {
  auto& prizes = CurrentRewards();
  RValues first = prizes.empty() ? RValues() : prizes.front();
  int amount = std::max({first.coins, first.gems, first.bricks, first.energies});
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::rewarded_video_start,
                                   fmt::format("spin_again_b{}_{}", City::GetBankLevel(), amount));
}

void SpinWheelManager::SpinWheelClick(TypeOfSpins kind, HandlerOf<const SpinData&> won,
                                      HandlerOf<const CRestErrorResponse&> failed) {
  EarnedSpin earned;
  // at() throws when no earned turn is stored, so a turn for a video may only be asked for after
  // EarnSpin has kept one.
  if (kind == TypeOfSpins::RV) earned = EarnedSpins::OfThisPlayer().at(0);
  // Whoever has left the wheel meanwhile has won it all the same.
  auto stopped = [kind, earned, won = std::move(won)](const CRestResponse& reply) {
    auto spin = reply.As<SpinData>();
    EarnedSpins::Forget(earned);
    auto& profile = ThePlayer();
    profile.lastSpin = double(spin.lastSpin);
    profile.remSpinTime = spin.remSpinTime;
    // Goes together with the new remSpinTime, which is counted from here; an older start would
    // make the free turn seem due too early.
    OfPlayer<FreeSpin>().sinceTold.Begin();
    profile.swCapAds = spin.swCapAds;
    Money gain = Won(spin);
    Of<Purse>().BookAndHold(kHeld, gain);
    CountSpin(kind, gain);
    // The gain is held so that the wheel can show it first. With no listener left to do that, it
    // is released at once.
    if (!won.IsAlive()) Of<Purse>().Release(kHeld);
    won(spin);
  };
  auto refused = [earned, failed = std::move(failed)](const CRestErrorResponse& reply) {
    // Only a refusal drops the earned turn. After another failure it stays stored, and the same
    // number can be sent again without turning the wheel twice.
    if (IsRefused(reply)) EarnedSpins::Forget(earned);
    LoginManager::Instance()->GetUserProfile();
    failed(reply);
  };
  auto requests = RewardRequests::Instance().get();  // the wheel may have gone by then
  RestAPI::Call(NetworkConstant::spinWheel, "POST", CSpinWheelData{int(kind), earned.video},
                {requests, stopped}, {requests, refused});
}
