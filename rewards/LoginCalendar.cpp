#include "rewards/LoginCalendar.h"

#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"
#include "net/LoginRecords.h"

void LoginCalendar::SetDailyRewardData(const LoginStreakData& login) {
  DailyFreshLogin = login.bonusStreak >= 0;
  auto& days = login.loginReward;
  if (days.empty()) return;
  dailyreward.Reward.clear();
  for (auto& day : days) dailyreward.Reward.push_back(day.Reward);
  dailyreward.Day = login.bonusStreak;
  if (dailyreward.Day < 0 || dailyreward.Day >= int(days.size())) return;
  dailyreward.ShowChest = days[size_t(dailyreward.Day)].ShowChest;
  dailyreward.Discard = days[size_t(dailyreward.Day)].Discard;
}

void LoginCalendar::ShowDiceClaimReward() {
  dailyRewardActive = true;
  Unbuilt("EquipmentDataRoot.GetEquipmentData");  // one that has run out is put down
  Unbuilt("ItemCollectAnimationManager.itemAnimating");
  ScreenFlow::Instance()->ShowPopup(EPopup::LIMITED_TIME_DICE_UNLOCK_POPUP);
}
