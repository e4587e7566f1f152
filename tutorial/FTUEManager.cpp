#include "tutorial/FTUEManager.h"

#include "app/OfPlayer.h"
#include "engine/template/Templates.h"
#include "net/LoginManager.h"
#include "net/PlayerSession.h"
#include "net/RestAPI.h"
#include "rewards/LoginCalendar.h"
#include "tutorial/FTUEReward.h"
#include "tutorial/TutorialProgress.h"

COMPONENT(FTUEManager);

void FTUEManager::UpdateFtueLevel(bool rewardFlag, int extraBricks, const std::string& rewardType) {
  CFtueData progress{std::to_string(OfPlayer<TutorialProgress>().ftueLevel), rewardFlag ? "true" : "false",
                     extraBricks, rewardType};
  auto known = [](const CRestResponse& reply) {
    FTUEReward answer;
    if (!ReadJson(reply.Data, answer) || !answer.data.loginReward) return;
    LoginStreakData login;
    login.bonusStreak = answer.data.loginReward->bonusStreak;
    login.loginReward = answer.data.loginReward->loginReward;
    OfPlayer<LoginCalendar>().SetDailyRewardData(login);
    if (!OfPlayer<LoginCalendar>().DailyFreshLogin) return;
    // Its popup comes with the profile that has it booked.
    OfPlayer<PlayerSession>().addPopupsToList = true;
    LoginManager::Instance()->GetUserProfile();
  };
  RestAPI::Call(NetworkConstant::updateFtueFlag, "POST", progress, {this, known}, {});
}
