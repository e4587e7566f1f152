#include "home/LocalNotificationManager.h"

#include <cmath>

#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "base/DateTime.h"
#include "city/MapAPIController.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "phone/LocalNotices.h"
#include "rewards/Goals.h"

COMPONENT(LocalNotificationManager);

namespace {

constexpr int kMinute = 60;

// The text of an id, and below it that of the same with "-text" behind.
void Remind(const std::string& id, int minutes) {
  auto texts = LocalizationManager::Instance();
  Of<LocalNotices>().Schedule(texts->GetTerm(id), texts->GetTerm(id + "-text"), minutes * kMinute);
}

}  // namespace

int LocalNotificationManager::GetRemainingTimeofDay(int64_t now) {
  DateTime time = DateTime::Local(now);
  int seconds = (23 - time.hour) * 3600 + (59 - time.minute) * kMinute + 59 - time.second;
  return seconds / kMinute + 2;
}

int LocalNotificationManager::GetRemainingForBankFull(const BankData& bank) {
  return int(bank.SecondsUntilFull() / kMinute);
}

void LocalNotificationManager::OnInstance() {
  Of<LocalNotices>().CancelAll();
}

void LocalNotificationManager::OnPause(bool paused) {
  Of<LocalNotices>().CancelAll();
  if (paused) ScheduleNotification();
}

void LocalNotificationManager::ScheduleNotification() {
  // Both come with the server's day. If the server has never told it, the phone's own has to do.
  auto& goals = OfPlayer<Goals>();
  int restOfDay =
      goals.AreKnown() ? int(goals.Left() / kMinute) + 1 : GetRemainingTimeofDay(TheLoop().UtcMilliseconds());
  Remind("notices.daily", restOfDay);
  Remind("notices.goals", restOfDay);
  auto& bank = OfPlayer<PlayersCity>().bankData;
  if (!bank || !bank->isBuilt || !InternetReachability::Instance()->IsReachable()) return;
  if (int minutes = GetRemainingForBankFull(*bank); minutes >= 1) Remind("notices.bank", minutes);
}
