/*
 * Takes the list of daily rewards from a login, picks the one for the current streak and decides
 * whether it is still to be collected. AmountOf turns such a reward into money for the purse.
 */
#include "rewards/LoginCalendar.h"

#include "app/ScreenFlow.h"
#include "app/Unbuilt.h"
#include "base/Milliseconds.h"
#include "net/TimeSynchronizer.h"

void LoginCalendar::SetDailyRewardData(const LoginStreakData& login) {
  IsNewDay();
  if (login.loginReward.empty()) return;
  days = login.loginReward;
  // bonusStreak counts from 0: with seven days, 0 to 6 are due, while -1 or 7 leaves
  // currentLoginReward untouched.
  bool isDue = login.bonusStreak >= 0 && login.bonusStreak < int(days.size());
  if (isDue) currentLoginReward = days[size_t(login.bonusStreak)];
  // An answer may be older than the player's tap.
  DailyFreshLogin = isDue && currentLoginReward->Day != collected;
  if (!DailyFreshLogin) Of<Purse>().Release(held);
}

bool LoginCalendar::IsNewDay() {
  constexpr int64_t kNotTooEarly = 5 * Milliseconds::kSecond;
  int64_t now = TimeSynchronizer::Instance()->CurrentTimeStamp();
  // The date changes five seconds late: at 00:00:03 UTC it is still yesterday's.
  std::string today = DateTime::Utc(now - kNotTooEarly).Shown("yyyy-MM-dd");
  return std::exchange(toldOn, today) != today;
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
