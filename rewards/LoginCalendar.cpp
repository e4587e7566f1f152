#include "rewards/LoginCalendar.h"

#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"

void LoginCalendar::SetDailyRewardData(const LoginStreakData& login) {
  if (login.loginReward.empty()) return;
  days = login.loginReward;
  DailyFreshLogin = login.bonusStreak >= 0 && login.bonusStreak < int(days.size());
  if (DailyFreshLogin) currentLoginReward = days[size_t(login.bonusStreak)];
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
