/*
 * Keeps the calendar of daily rewards that a login brings and works out which day is due. The
 * server's clock, read five seconds late, decides when another day has begun.
 */
#include "account/LoginCalendar.h"

#include "app/ChestRewards.h"
#include "base/Milliseconds.h"
#include "net/TimeSynchronizer.h"

void LoginCalendar::SetDailyRewardData(const LoginStreakData& login) {
  // Called for its side effect: it notes today's date, so the next call is true only once the date
  // has changed.
  IsNewDay();
  isMissed = false;
  if (login.loginReward.empty()) return;
  days = login.loginReward;
  bool isDue = login.bonusStreak >= 0 && login.bonusStreak < int(days.size());
  if (isDue) currentLoginReward = days[size_t(login.bonusStreak)];
  // An answer may be older than the player's tap.
  DailyFreshLogin = isDue && currentLoginReward->Day != collected;
  if (!DailyFreshLogin) Of<Purse>().Release(held);
}

bool LoginCalendar::IsNewDay() {
  // At 00:00:03 UTC it is still yesterday here; the date turns at 00:00:05.
  constexpr int64_t kNotTooEarly = 5 * Milliseconds::kSecond;
  int64_t now = TimeSynchronizer::Instance()->CurrentTimeStamp();
  std::string today = DateTime::Utc(now - kNotTooEarly).Shown("yyyy-MM-dd");
  return std::exchange(toldOn, today) != today;
}

Money AmountOf(const LoginReward& day) {
  auto& [coins, gems, bricks, energy, _] = day.Reward;
  Money amount = day.ChestReward ? MoneyOf(day.ChestReward->CUR) : Money{coins, gems, bricks, energy};
  if (day.Discard) amount.energies = 0;
  return amount;
}
