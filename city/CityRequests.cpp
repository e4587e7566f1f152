/*
 * Sends the player's city actions to the server and carries the result into purse, stored data and
 * animations. Hiring, repairing and collecting share ChangeCity, which calls back with success
 * once it is known, if need be by comparing the bank before and after. Star milestones are claimed
 * by separate requests, with a check of their own for business stars whose answer was lost. When
 * LoginManager announces a player, the business stars are fetched first, and raid summary and
 * profile follow whether or not that worked.
 */
#include "city/CityRequests.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/FtueFSM.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/KeepReply.h"
#include "app/OfPlayer.h"
#include "city/BankController.h"
#include "city/BuildingTutorial.h"
#include "city/MapAPIController.h"
#include "city/MapSceneController.h"
#include "city/StarMilestoneClaim.h"
#include "city/StarMilestones.h"
#include "city/raid/RaidRequests.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/World.h"
#include "net/PlayerProfile.h"
#include "settings/FeedbackForm.h"

COMPONENT(CityRequests);

namespace {

constexpr double kCoinsFly = 2;  // seconds until a collected bank has come to its end on the screen

// Where the player sees it; the middle of the screen where they don't.
Vec2 PlaceOfBank() {
  Vec2 screen = Of<Stage>().ScreenSize();
  auto map = MapSceneController::Instance();
  if (!map || !map->bankController) return screen * 0.5f;
  // The bank may have been scrolled out of view, and the flight would then start where nobody sees
  // it.
  Vec2 bank = map->touchGestureControllerRef->Get<Camera>()->WorldToScreen(
      map->bankController->Object().WorldPosition());
  return Rect{0, 0, screen.x, screen.y}.Contains(bank) ? bank : screen * 0.5f;
}

void FlyStars(int stars, Vec2 from) {
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      {.type = EItemCollectAnimation::Stars, .amount = stars, .origin = from});
}

// By its owner: hired, repaired or collected.
bool HasChanged(const std::optional<BankData>& before, const std::optional<BankData>& now) {
  // Hiring raises the shield, repairing lowers the damage, collecting lowers the balance. A
  // balance going from 500 to 0 counts, one growing from 500 to 520 does not, and neither does a
  // bank missing on either side.
  return before && now &&
         (now->currentShield > before->currentShield || now->damagePercentage < before->damagePercentage ||
          now->balance < before->balance);
}

// What the server has just done is seen at once, however long its own news of the bank takes.
void Show(const std::function<void(BankData&)>& change) {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank) return;
  change(*bank);
  // Listeners read the bank again, among them CityBanners, which resets its wait for a full bank.
  MapAPIController::Instance()->onUpdateBankData();
}

}  // namespace

void CityRequests::OnStart() {
  LoginManager::Instance()->onPlayer += Handler(this, &CityRequests::GetBusinessStarData);
}

// Hiring 3 costs 3 energies, or 2 in PoliceHireState. The price is settled before the request,
// since the tutorial may have reached another step by the time the answer comes.
void CityRequests::HirePolice(int count, Vec2 from, std::function<void(bool)> done) {
  // The first one is free.
  int price = FtueFSM::IsCurrentState(eFTUEState::PoliceHireState) ? count - 1 : count;
  auto hired = [=, this](const CRestResponse*) {
    Of<Purse>().Book({.energies = -price});
    done(true);
    // The player may have left the map while the request was under way.
    if (auto map = MapSceneController::Instance(); map && map->bankController)
      map->bankController->PlayShieldVfx();
    MapAPIController::Instance()->FetchAllSpecialBusinessData();
    StartCollectionPolice(count, from);
    // The profile is fetched after the flight, so that its balances don't cut into the animation.
    LoginManager::Instance()->GetUserProfileAfter(kCoinsFly);
  };
  ChangeCity(
      count > 1 ? NetworkConstant::metaUpgradeMaxPoliceShield : NetworkConstant::metaUpgradePoliceShield,
      hired, [done] { done(false); });
}

Routine CityRequests::StartCollectionPolice(int stars, Vec2 from) {
  co_await Seconds(0.5);
  FlyStars(stars, from);
}

void CityRequests::RepairBank(std::function<void(bool)> done) {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  // The price is copied now, because the stored bank can be replaced before the answer arrives.
  auto repaired = [done, price = bank ? bank->repairCoin : 0](const CRestResponse*) {
    done(true);
    Of<Purse>().Book({.coins = -price});
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::energy_spend,
                                                     GameEconomyKeyEvents::bank_restore, 1);
    Show([](BankData& now) { now.damagePercentage = 0; });
    MapAPIController::Instance()->FetchAllSpecialBusinessData();
    LoginManager::Instance()->GetUserProfileAfter(kCoinsFly);
  };
  ChangeCity(NetworkConstant::metaRepairBank, repaired, [done] { done(false); });
}

void CityRequests::ClaimMoneyFromBank() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  int price = FtueFSM::IsCurrentState(eFTUEState::BankCollectState) ? 0 : 1;  // the first one is free
  auto claimed = [=, this, inBank = bank ? bank->balance : 0](const CRestResponse* answer) {
    // answer is null when ChangeCity found the collection done without getting a reply. The
    // balance from before the request then stands in: 500 in the bank gives 500 coins.
    int64_t coins = answer ? answer->As<CollectedBank>().coins : inBank;
    Of<Purse>().Book({.energies = -price});
    // Held under the same key, "bank", that StartCollection gives to the flying coins.
    Of<Purse>().BookAndHold("bank", {.coins = coins});
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::energy_spend,
                                                     GameEconomyKeyEvents::bank_collect, 1);
    Show([](BankData& now) { now.balance = 0; });
    MapAPIController::Instance()->FetchAllSpecialBusinessData();
    StartCollection(coins);
    LoginManager::Instance()->GetUserProfileAfter(kCoinsFly);
  };
  ChangeCity(NetworkConstant::metaBankClaimCoins, claimed);
}

// The coins fly to the player's balances, and a star after them.
Routine CityRequests::StartCollection(int64_t coins) {
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation("bank", {.coins = coins}, PlaceOfBank());
  co_await Seconds(0.5);
  FlyStars(1, PlaceOfBank());
}

// changed receives the reply, or null if success was inferred from the bank, so it must cope with
// both. refused may be empty, as it is for collecting. Without a connection no request is sent and
// refused is called straight away.
void CityRequests::ChangeCity(const char* path, Changed changed, std::function<void()> refused) {
  // before is a copy from the moment of the call; a reference would show the fetched bank and the
  // comparison would find no difference.
  auto failed = [=, before = OfPlayer<PlayersCity>().bankData](const CRestErrorResponse& reply) {
    auto giveUp = [reply, refused] {
      SayWentWrong(reply);
      if (refused) refused();
    };
    LoginManager::Instance()->InvokeUserProfile();
    // Without an answer it may still have been done. If it was refused, the bank isn't as the player thinks.
    auto compare = [=, isLost = reply.Status == 0] {
      // Status 0 means that no answer came. An answered error goes to giveUp whatever the bank
      // shows.
      bool isDone = isLost && HasChanged(before, OfPlayer<PlayersCity>().bankData);
      isDone ? changed(nullptr) : giveUp();
    };
    // If the bank can't be fetched either, nothing can be compared and the action counts as
    // failed.
    MapAPIController::Instance()->FetchAllSpecialBusinessData(compare, giveUp);
  };
  BankSeen seen;
  if (auto& bank = OfPlayer<PlayersCity>().bankData) seen.currentShield = bank->currentShield;
  if (BuildingTutorial::HasConnection())
    RestAPI::Call(path, "PUT", seen, {this, [changed](const CRestResponse& answer) { changed(&answer); }},
                  {this, failed});
  else if (refused)
    refused();
}

void CityRequests::GetStarMilestoneData(bool quietly) {
  auto found = [this] {
    // The listeners come before the profile: CityBanners works out the next milestone here and
    // compares it with the player's stars when a profile arrives.
    onStarMilestones();
    LoginManager::Instance()->InvokeUserProfile();
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    if (!quietly) SayWentWrong(reply);
    // Even a quiet failure is passed on for another try; quietly just leaves out the message.
    LoginManager::Instance()->AskAgain(reply, Handler(this, &CityRequests::RefreshStarMilestones));
  };
  RestAPI::Call(NetworkConstant::StarMilestone, "GET", KeepReply(this, &StarMilestones::StarMilestone, found),
                {this, failed});
}

void CityRequests::ClaimStarMilestoneData(int starLevel, int index, bool isBusiness, Claimed done,
                                          HandlerOf<> lost) {
  // An index of -1 is sent as an empty text, 2 as "2".
  CCliamStarData claim{std::to_string(starLevel), index == -1 ? "" : std::to_string(index),
                       isBusiness ? "1" : ""};
  auto claimed = [this, isBusiness, done](const CRestResponse& reply) {
    if (isBusiness) FeedBackPopup::AskSoon();
    auto granted = reply.As<StarMilestoneClaimData>().starMilestone;
    // granted ends with this handler, so done has to copy whatever it wants to keep. A null there
    // means that the claim failed.
    done(&granted);
    LoginManager::Instance()->InvokeUserProfile();
    if (!isBusiness) GetStarMilestoneData(true);
  };
  auto refused = [=, this](const CRestErrorResponse& reply) {
    // Without a clear refusal the stars may have been granted all the same, so the list of
    // business milestones is consulted before done or lost is called.
    if (isBusiness && !IsRefused(reply)) return FindOutIfClaimed(starLevel, done, lost);
    done(nullptr);
    if (isBusiness) return;
    TellWhy(reply);
    LoginManager::Instance()->GetUserProfile();
    GetStarMilestoneData(true);
  };
  RestAPI::Call(NetworkConstant::ClaimStarRewards, "POST", claim, {this, claimed}, {this, refused});
}

// Its answer was lost, but perhaps not the claim.
void CityRequests::FindOutIfClaimed(int starLevel, Claimed done, HandlerOf<> lost) {
  // Three endings: done with the reward if it is marked as claimed, lost if it isn't or if again
  // no answer comes, and done with null if the server answers with an error.
  auto look = [=] {
    auto& all = OfPlayer<StarMilestones>().BussinessStarData.data;
    auto found = std::ranges::find(all, starLevel, &StarMilestoneData::starLevel);
    // all_of is true for an empty list, so emptiness is ruled out first; front() below needs an
    // element as well.
    bool isClaimed = found != all.end() && !found->rewards.empty() &&
                     std::ranges::all_of(found->rewards, &StarMilestoneRewards::claimed);
    // This points into the stored milestones, so it holds only until they are next replaced.
    isClaimed ? done(&found->rewards.front()) : lost();
  };
  RestAPI::Call(NetworkConstant::businessstarmilestonedata, "GET",
                KeepReply(this, &StarMilestones::BussinessStarData, look),
                {this, [=](const CRestErrorResponse& reply) { reply.Status == 0 ? lost() : done(nullptr); }});
}

void CityRequests::GetBusinessStarData() {
  auto goOn = [] {
    RaidRequests::Instance()->GetLastRaidSummary();
    LoginManager::Instance()->InvokeUserProfile();
  };
  // The claims work on the list that this reply has just stored, so they can't be sent earlier.
  auto claimAndGoOn = [this, goOn] {
    ClaimBusinessStars();
    goOn();
  };
  RestAPI::Call(NetworkConstant::businessstarmilestonedata, "GET",
                KeepReply(this, &StarMilestones::BussinessStarData, claimAndGoOn),
                {this, [goOn](const CRestErrorResponse&) { goOn(); }});
}

// One reward of each milestone that the city has reached.
void CityRequests::ClaimBusinessStars() {
  int stars = ThePlayer().bStars;
  for (auto& milestone : OfPlayer<StarMilestones>().BussinessStarData.data) {
    bool isOpen = std::ranges::any_of(milestone.rewards, [](auto& reward) { return !reward.claimed; });
    // With 12 stars, milestones at 5 and 10 are claimed if a reward in them is still open, while
    // one at 15 is passed over.
    if (milestone.starLevel > stars || !isOpen) continue;
    // Nothing waits for the outcome. A milestone that the server still lists as unclaimed is tried
    // again the next time GetBusinessStarData runs.
    RestAPI::Call(NetworkConstant::ClaimStarRewards, "POST",
                  CCliamStarData{std::to_string(milestone.starLevel), "-1", "1"}, {}, {});
  }
}
