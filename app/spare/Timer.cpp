/*
 * Counts in steps of one second and keeps a running timer in a file. The start functions lead to
 * Begin, which sets the range and launches UpdateTimer; at its end that stops the timer and tells
 * the listeners. After a pause or a restart the rest is worked out from the start stamp and the
 * server's clock, so time spent away counts too. To resume, load the file with one of the IsValid
 * functions before starting.
 */
#include "app/spare/Timer.h"

#include <algorithm>

#include "app/MatchPace.h"
#include "app/TimerUtility.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "net/TimeSynchronizer.h"

COMPONENT(Timer);

namespace {

std::string FileOf(const std::string& name) {
  return Of<Device>().DataFolder() + "/" + name + ".dat";
}

int64_t ServerNow() {
  return TimeSynchronizer::Instance()->CurrentTimeStamp();
}

}  // namespace

void Timer::OnCreate() {
  if (timerName.empty()) Log::Error("Timer:TimerName is empty");
  if (identity == ETimerIdentity::LUDO) totalDuration = float(Of<MatchPace>().GamePlayTimerValues.turnTime);
}

void Timer::StartTimer(int64_t start) {
  Begin(start > 0 ? start : ServerNow());
}

void Timer::StartSpinTimer(int64_t start) {
  if (start <= 0) start = int64_t(ThePlayer().lastSpin);
  Begin(start);
}

void Timer::Begin(int64_t start) {
  // One that was running when its file was written goes on from its own start.
  if (!isRunning) {
    startTimeStamp = start;
    _elapsedDuration = SecondsLeft();
  }
  isRunning = true;
  // Counting up runs from 0 to what was left at the start, not to the total duration.
  timeInSec = timerType == ETimerType::COUNT_DOWN ? _elapsedDuration : 0;
  StopRoutines();
  UpdateTimer();
}

Routine Timer::UpdateTimer() {
  bool down = timerType == ETimerType::COUNT_DOWN;
  // A fraction costs a whole step: 2.5 seconds take three, and StopTimer then sets the -0.5 to 0.
  while (down ? timeInSec > 0 : timeInSec < _elapsedDuration) {
    co_await Seconds(1);
    timeInSec += down ? -1 : 1;
  }
  // Stopped before the listeners are told, so that one of them can start the timer again with a
  // new start stamp and keep its file.
  StopTimer();
  TimerDoneCallback();
}

void Timer::StopTimer() {
  StopRoutines();
  timeInSec = 0;
  isRunning = false;
  DeleteTimer();
}

void Timer::DeleteTimer() {
  if (CheckTimerExists(timerName)) Files::Remove(FileOf(timerName));
}

bool Timer::CheckTimerExists(const std::string& name) {
  return Files::Has(FileOf(name));
}

Timer& Timer::DurationInSec(int seconds) {
  totalDuration = float(seconds);
  return *this;
}

std::string Timer::ShowTick() const {
  return TimerUtility::GetFormattedTime(int64_t(timeInSec));
}

float Timer::SecondsLeft() const {
  // With a duration of 60, a start 15,000 ms ago leaves 45 seconds, and one 70,000 ms ago leaves
  // 0.
  return std::max(0.f, totalDuration - float(ServerNow() - startTimeStamp) / 1000);
}

void Timer::SaveTimer() {
  TimerData data{timerName, totalDuration, startTimeStamp, lastTimeStamp, isRunning};
  if (!Files::Save(FileOf(timerName), data)) Log::Error("Disk is full : {}", timerName);
}

bool Timer::GetValidTimerData() {
  auto data = Files::Load<TimerData>(FileOf(timerName));
  if (data) {
    totalDuration = data->duration;
    startTimeStamp = lastTimeStamp = data->startTimeStamp;
    isRunning = data->running;
  }
  Log::Info("Timer:GetValidTimerData={}", data.has_value());
  return data.has_value();
}

bool Timer::GetValidTimerToRestart() {
  bool valid = ServerNow() > startTimeStamp;
  if (valid) _elapsedDuration = SecondsLeft();
  Log::Info("Timer:GetValidTimerToRestart={}", valid);
  return valid;
}

bool Timer::IsValidTimer() {
  bool loaded = GetValidTimerData();
  // The load comes first because this check reads the loaded start stamp. It runs even without a
  // file, and so refreshes _elapsedDuration.
  return GetValidTimerToRestart() && loaded;
}

bool Timer::IsValidSpinTimer() {
  GetValidTimerData();
  return GetValidTimerToRestart();
}

void Timer::OnDisable() {
  if (isRunning) SaveTimer();
}

void Timer::OnPause(bool paused) {
  if (!isRunning) return;
  if (paused) return SaveTimer();
  if (ServerNow() <= startTimeStamp) return;
  // If 40 seconds were left at the start and 30 are now, a timer counting up stands at 10.
  float left = SecondsLeft();
  if (timerType == ETimerType::COUNT_DOWN)
    timeInSec = _elapsedDuration = left;
  else
    timeInSec = _elapsedDuration - left;
  onChangeTickOnApplicationFocus();
}
