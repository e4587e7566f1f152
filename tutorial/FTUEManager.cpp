#include "tutorial/FTUEManager.h"

#include "app/OfPlayer.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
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
    if (auto queue = PopupOrderManager::Instance()) queue->AddPopUpToList(POPUPORDER::DailyReward);
  };
  RestAPI::Call(NetworkConstant::updateFtueFlag, "POST", progress, {this, known}, {});
}
