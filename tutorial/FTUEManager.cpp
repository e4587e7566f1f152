#include "tutorial/FTUEManager.h"

#include "account/LoginCalendar.h"
#include "account/LoginManager.h"
#include "app/FailedRequest.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/OpenClaims.h"
#include "app/TutorialProgress.h"
#include "app/eFTUEState.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/Purse.h"
#include "net/RestAPI.h"
#include "tutorial/FTUEReward.h"

COMPONENT(FTUEManager);

namespace {

// A practice match that was won, until the server has heard of it.
struct PracticeClaim {
  static constexpr const char* preference = "openPracticeClaims";
  std::string userId;
  RECORD(userId)
};
using PracticeClaims = OpenClaims<PracticeClaim>;

void TakePracticeBricks(const CRestResponse& reply) {
  constexpr const char* kHeld = "practice bricks";
  PracticeClaims::Forget({});
  Money won{.bricks = reply.As<FTUERewardData>().rewardBricks};
  if (won == Money()) return;
  Of<Purse>().BookAndHold(kHeld, won);
  Vec2 middle = Of<Stage>().ScreenSize() * 0.5f;
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(kHeld, won, middle);
  FTUEManager::Instance()->onPracticeBricks(won.bricks);
}

}  // namespace

void FTUEManager::OnStart() {
  auto login = LoginManager::Instance();
  login->onProfile += Handler(this, &FTUEManager::ClaimPractice);
  login->onProfile += {this, [this] {
                         if (OfPlayer<LoginCalendar>().isMissed) UpdateFtueLevel();
                       }};
}

void FTUEManager::WinPractice() {
  constexpr double kRowComesIn = 0.9;  // the winner's, from which the bricks fly
  PracticeClaims::Keep({});
  CallLater(kRowComesIn, &FTUEManager::ClaimPractice);
}

void FTUEManager::ClaimPractice() {
  if (PracticeClaims::OfThisPlayer().empty()) return;
  auto failed = [](const CRestErrorResponse& why) {
    if (IsRefused(why)) PracticeClaims::Forget({});
  };
  RestAPI::Call(NetworkConstant::updateFtueFlag, "POST", CFtueData{"0", "true", 0, kPracticeReward},
                {this, TakePracticeBricks}, {this, failed});
}

void FTUEManager::CollectFirstBricks(int extraBricks, HandlerOf<std::optional<int>> done) {
  int next = int(eFTUEState::BuildBankState);
  CFtueData progress{std::to_string(next), "true", extraBricks, "bricks"};
  auto collected = [done, next](const CRestResponse& reply) {
    FTUEReward answer;
    ReadJson(reply.Data, answer);
    OfPlayer<TutorialProgress>().ftueLevel = next;
    done(answer.data.rewardBricks);
  };
  RestAPI::Call(NetworkConstant::updateFtueFlag, "POST", progress, {this, collected},
                {this, [done](const CRestErrorResponse& why) {
                   TellWhy(why);
                   done(std::nullopt);
                 }});
}

void FTUEManager::UpdateFtueLevel() {
  // No level is told: the server knows it, and until the profile has come the device's may be that of the
  // player before.
  CFtueData progress{"0", "false", 0, ""};
  OfPlayer<LoginCalendar>().isMissed = false;
  auto known = [](const CRestResponse& reply) {
    FTUEReward answer;
    if (!ReadJson(reply.Data, answer) || !answer.data.loginReward) return;
    LoginStreakData login;
    login.bonusStreak = answer.data.loginReward->bonusStreak;
    login.loginReward = answer.data.loginReward->loginReward;
    auto& calendar = OfPlayer<LoginCalendar>();
    calendar.SetDailyRewardData(login);
    if (!calendar.DailyFreshLogin) return;
    Of<Purse>().BookAndHold(LoginCalendar::held, AmountOf(*calendar.currentLoginReward));
    // Its popup comes with the profile that has it booked.
    if (auto queue = PopupOrderManager::Instance()) queue->AwaitProfile();
    LoginManager::Instance()->GetUserProfile();
  };
  RestAPI::Call(NetworkConstant::updateFtueFlag, "POST", progress, {this, known},
                {this, [](const CRestErrorResponse&) { OfPlayer<LoginCalendar>().isMissed = true; }});
}
