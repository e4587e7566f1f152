/*
 * Keeps `OfPlayer<PlayersLeague>()` in step with the server, by requests that start one another.
 * GetPlayerLeagueReward asks over the socket for unclaimed rewards, then come the reward table,
 * the player's details and the group, and the arrival of the group fires `onChange`. A won match
 * joins this chain at the details, after its score was sent and, for a player without a league,
 * after one was assigned. A claim runs apart from it: it sends the ids in PLRData and books in the
 * purse what the server grants.
 */
#include "rewards/LeagueManager.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FailedRequest.h"
#include "app/KeepReply.h"
#include "app/OfPlayer.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "net/Purse.h"
#include "net/SocketController.h"

COMPONENT(LeagueManager);

namespace {

constexpr double kPatience = 10;  // seconds until a claim counts as unanswered
// What the server decides at a season's end is there at once; who can't reach it shouldn't flood it.
constexpr double kAsksEvery = 10;
// 0 is also the default of `status`, so an answer that brings no status counts as none.
constexpr int kGranted = 200, kUnanswered = 0;

struct Member {
  std::string _userId;
  RECORD(_userId)
};

LeagueBadge BadgeFrom(const std::string& name) {
  return EnumFrom<LeagueBadge>(name).value_or(LeagueBadge::ELITE);
}

}  // namespace

int64_t PlayersLeague::Left() const {
  // Both times are milliseconds from the moment when TakeDetails began `sinceTold`, so new details
  // and a new beginning belong together.
  return sinceTold.SecondsLeft(LeagueUnderWay() ? Pdata.data.remainingTime : Pdata.data.timeLeftForNewLeague);
}

void LeagueManager::OnStart() {
  EventManager::Instance()->RegisterEvent(EClientEvent::WON_BRICKS,
                                          Handler(this, &LeagueManager::OnMatchWon));
}

void LeagueManager::OnMatchWon(int bricks) {
  // Below kLeagueLevel a win neither assigns a league nor sends a score.
  if (bricks <= 0 || ThePlayer().level < kLeagueLevel) return;
  if (OfPlayer<PlayersLeague>().LeagueAssigned)
    UpdateLeagueScore(bricks);
  else
    AssignLeague(bricks);
}

void LeagueManager::UpdateLeagueScore(int score) {
  RestAPI::Call(LeagueConstants::updateScore, "POST", LeagueScore{std::to_string(score)},
                {this, [this](const CRestResponse&) { FetchPlayerLeagueDetails(); }}, {});
}

void LeagueManager::ScoreForDebug(int score) {
  RestAPI::Call(LeagueConstants::scoreForDebug, "POST", LeagueScore{std::to_string(score)},
                {this, [this](const CRestResponse&) { FetchPlayerLeagueDetails(); }}, {this, ShowStatus});
}

void LeagueManager::AssignLeague(int score) {
  auto assigned = [this, score](const CRestResponse&) {
    // Set at once, so that another win before the details arrive sends its score instead of asking
    // for a league again. TakeDetails later replaces it by what the server says.
    OfPlayer<PlayersLeague>().LeagueAssigned = true;
    UpdateLeagueScore(score);
  };
  RestAPI::Call(LeagueConstants::assignLeague, "POST", Member{ThePlayer().UserId()}, {this, assigned}, {});
}

void LeagueManager::FetchPlayerLeagueDetails() {
  RestAPI::Call(LeagueConstants::GetPlayerLeagueDetail, "GET",
                KeepReply(this, &PlayersLeague::Pdata, [this] { TakeDetails(); }), {});
}

void LeagueManager::TakeDetails() {
  auto& league = OfPlayer<PlayersLeague>();
  // The times in Pdata count from now on. This has to come before `onChange`, whose listeners show
  // the countdown.
  league.sinceTold.Begin();
  league.LeagueAssigned = !league.Pdata.data.currentLeaguegroup.empty();
  FetchLeaguePlayerList();
}

void LeagueManager::FetchLeaguePlayerList() {
  RestAPI::Call(LeagueConstants::playerList, "GET",
                KeepReply(this, &PlayersLeague::Data, [this] { onChange(); }), {});
}

void LeagueManager::FetchLeagueRewards() {
  RestAPI::Call(LeagueConstants::leagueRewards, "GET",
                KeepReply(this, &PlayersLeague::RData, [this] { FetchPlayerLeagueDetails(); }), {});
}

void LeagueManager::GetPlayerLeagueReward() {
  // Set before the answer comes, since GoOnWhenOver may be called in every frame: asked at second
  // 100, it asks again at 110 at the earliest.
  asksAgainAt = TheLoop().Now() + kAsksEvery;
  SocketController::Emit(ESocketCallType::LeagueRewards,
                         SocketCallback(this, &LeagueManager::OnGetPlayerLegueReward), kPatience);
}

void LeagueManager::GoOnWhenOver() {
  // While a countdown runs the wait is cleared, so the first question after its end goes out
  // without delay.
  if (OfPlayer<PlayersLeague>().Left() > 0) return void(asksAgainAt = 0);
  if (TheLoop().Now() >= asksAgainAt) GetPlayerLeagueReward();
}

void LeagueManager::OnGetPlayerLegueReward(const std::string& answer) {
  PlayerLeagueRewardData told;
  bool isTold = ReadJson(answer, told) && told.status == kGranted;
  // A claim without an answer may have been granted. It is repeated until the player has seen what it
  // brought.
  auto& league = OfPlayer<PlayersLeague>();
  // While a claim is open the old rewards stay, because their ids are needed to repeat it. The
  // chain goes on in either case.
  if (isTold && !league.isClaimOpen) league.PLRData = std::move(told);
  FetchLeagueRewards();
}

void LeagueManager::ClaimPlayerLeagueReward(HandlerOf<const Money&> done) {
  auto& league = OfPlayer<PlayersLeague>();
  // Stays true until an answer with a status arrives, also across a timeout.
  league.isClaimOpen = true;
  LeagueClaim claim;
  for (auto& reward : league.PLRData.data.leagueRewards) claim.leagueRewardsArray.push_back(reward.id);
  auto answered = [done = std::move(done)](const std::string& answer) {
    PlayerLeagueRewardData granted;
    ReadJson(answer, granted);
    Money won;
    // A refusal closes the claim just as a grant does. Without an answer PLRData and `isClaimOpen`
    // stay as they are, and the caller can tell by the remaining rewards that it may try again.
    if (granted.status != kUnanswered) {
      auto& league = OfPlayer<PlayersLeague>();
      league.isClaimOpen = false;
      league.PLRData = {};
      LoginManager::Instance()->GetUserProfile();
    }
    if (granted.status == kGranted) {
      // Rewards of the same currency add up: two of 100 coins make 200. A word that names no
      // currency is left out.
      for (auto& reward : granted.data.leagueRewards)
        if (auto currency = CurrencyFromWord(reward.rewardType)) won[*currency] += reward.value;
      Of<Purse>().BookAndHold(kHeld, won);
    }
    if (!done.IsAlive()) Of<Purse>().Release(kHeld);  // whoever asked has left: the counters have it at once
    done(won);
  };
  SocketController::Emit(ESocketCallType::ClaimLeagueRewards, claim, {this, answered}, kPatience);
}

std::string ArtOfBadge(const std::string& badge) {
  // The pictures count from 1: MASTER has the value 1 and gets "league/2". An unknown name gets
  // the picture of ELITE.
  return "league/" + std::to_string(int(BadgeFrom(badge)) + 1);
}

std::string TermOfBadge(const std::string& badge) {
  return "league.badge-" + std::to_string(int(BadgeFrom(badge)) + 1);
}

const char* ArtOfRank(int rank) {
  // In the order of LeagueZones, which is the index: rank 20 takes the first bar, 21 the second
  // and 81 the third.
  constexpr const char* bars[] = {"ui/bar-go", "ui/bar-calm", "ui/bar-stop"};
  return bars[int(ZoneOf(rank))];
}
