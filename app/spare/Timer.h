#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/template/Fields.h"

enum class ETimerType { COUNT_DOWN, COUNT_UP };
ENUM_NAMES(ETimerType, COUNT_DOWN, COUNT_UP)

enum class ETimerIdentity { SPIN, LUDO };
ENUM_NAMES(ETimerIdentity, SPIN, LUDO)

// What is kept of a running timer while the game is closed.
struct TimerData {
  std::string name;
  float duration = 0;  // seconds
  int64_t startTimeStamp = 0, lastTimeStamp = 0;
  bool running = false;
  RECORD(name, duration, startTimeStamp, lastTimeStamp, running)
};

// Counts seconds down or up, by the server's clock when the game comes back, and is kept in a file of its
// name when the game pauses or the timer is hidden. To take it up again after a restart:
//
//   if (timer->DurationInSec(3600).IsValidTimer()) timer->StartTimer();
class Timer : public Component {
 public:
  // From that moment of the server's clock, in milliseconds, or from now.
  void StartTimer(int64_t start = 0);
  // From that moment, or from the player's last spin.
  void StartSpinTimer(int64_t start = 0);
  // Without telling its listeners; forgets the file.
  void StopTimer();
  void DeleteTimer();
  // Take over what the file holds. True when the timer began in the past: of IsValidTimer only with a file.
  bool IsValidTimer();
  bool IsValidSpinTimer();
  static bool CheckTimerExists(const std::string& name);

  std::string ShowTick() const;
  float GetTick() const { return timeInSec; }  // seconds left, or counted
  void AddListener(HandlerOf<> listener) { TimerDoneCallback += std::move(listener); }
  void RemoveListener(const HandlerOf<>& listener) { TimerDoneCallback -= listener; }
  void RemoveAllListeners() { TimerDoneCallback.Clear(); }
  Timer& DurationInSec(int seconds);

  const std::string& TimerName() const { return timerName; }
  void SetTimerName(const std::string& name) { timerName = name; }
  float TotalDuration() const { return totalDuration; }
  float ElapsedDuration() const { return _elapsedDuration; }
  bool IsRunning() const { return isRunning; }
  int64_t StartTimeStamp() const { return startTimeStamp; }
  int64_t LastTimeStamp() const { return lastTimeStamp; }
  void SetLastTimeStamp(int64_t stamp) { lastTimeStamp = stamp; }

  ETimerType timerType = ETimerType::COUNT_DOWN;
  ETimerIdentity identity = ETimerIdentity::LUDO;  // a match clock takes the match's turn time
  Event<> onChangeTickOnApplicationFocus;          // the value was set right after a pause
  OPTIONAL_FIELDS(timerName, totalDuration, timerType, identity)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void OnPause(bool paused) override;
  void Begin(int64_t start);
  Routine UpdateTimer();
  void SaveTimer();
  bool GetValidTimerData();
  bool GetValidTimerToRestart();
  float SecondsLeft() const;

  std::string timerName;
  float totalDuration = 0;     // seconds
  float _elapsedDuration = 0;  // what there was to count at the last start
  float timeInSec = 0;
  bool isRunning = false;
  int64_t startTimeStamp = 0, lastTimeStamp = 0;  // milliseconds of the server's clock
  Event<> TimerDoneCallback;
};
