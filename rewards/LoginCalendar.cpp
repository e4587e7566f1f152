#include "rewards/LoginCalendar.h"

#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"

void LoginCalendar::SetDailyRewardData(const LoginStreakData& login) {
  if (login.loginReward.empty()) return;
  days = login.loginReward;
  dailyreward.Reward.clear();
  for (auto& day : days) dailyreward.Reward.push_back(day.Reward);
  dailyreward.Day = login.bonusStreak;
  DailyFreshLogin = login.bonusStreak >= 0 && login.bonusStreak < int(days.size());
  if (!DailyFreshLogin) return;
  currentLoginReward = days[size_t(login.bonusStreak)];
  dailyreward.ShowChest = currentLoginReward->ShowChest;
  dailyreward.Discard = currentLoginReward->Discard;
}

void LoginCalendar::ShowDiceClaimReward() {
  dailyRewardActive = true;
  Unbuilt("EquipmentDataRoot.GetEquipmentData");  // one that has run out is put down
  Unbuilt("ItemCollectAnimationManager.itemAnimating");
  ScreenFlow::Instance()->ShowPopup(EPopup::LIMITED_TIME_DICE_UNLOCK_POPUP);
}

Money AmountOf(const LoginReward& day) {
  return {day.Reward.Coins, day.Reward.Gems, day.Reward.Bricks, day.Discard ? 0 : day.Reward.Energy};
}
