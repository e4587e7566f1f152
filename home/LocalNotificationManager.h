#pragma once

#include "engine/core/Singleton.h"

struct BankData;

// Lets the phone remind players of what waits for them, while they are away. Once they are back nothing of
// it is left.
class LocalNotificationManager : public WholeRun<LocalNotificationManager> {
 public:
  // Minutes until the next day, which brings a login reward and other goals.
  static int GetRemainingTimeofDay(int64_t now);
  // Minutes until the bank is full; below 1 when there is nothing to wait for.
  static int GetRemainingForBankFull(const BankData& bank);

 private:
  void OnInstance() override;
  void OnPause(bool paused) override;
  void OnQuit() override { OnPause(true); }
  void ScheduleNotification();
};
