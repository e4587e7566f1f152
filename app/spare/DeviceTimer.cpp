/*
 * Runs a countdown as a coroutine and keeps its end as ISO text in the device's protected store.
 * StartTimer and ResumeTimer set the end and the id, then Begin replaces the earlier routine with
 * a new Tick. Tick recounts about once a second and at the end deletes what was stored and calls
 * the handler.
 */
#include "app/spare/DeviceTimer.h"

#include "base/DateTime.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"

COMPONENT(DeviceTimer);

namespace {

std::string KeyOf(const std::string& id) {
  return id + "_endtime";
}

}  // namespace

int64_t DeviceTimer::Now() const {
  return TheLoop().UtcMilliseconds();
}

void DeviceTimer::StartTimer(double seconds, std::optional<HandlerOf<>> finished, const std::string& id) {
  mEndTime = Now() + int64_t(seconds * 1000);
  mId = id;
  Begin(std::move(finished));
  // Comes after Begin, because Save writes nothing unless Tick has set `mIsRunning`.
  Save(id);
}

bool DeviceTimer::ResumeTimer(const std::string& id, std::optional<HandlerOf<>> finished) {
  mId = id;
  auto& store = Of<Device>().Protected();
  mEndTime = DateTime::FromIso(store.GetText(KeyOf(id)));
  // Something is stored but reads as 0: no countdown begins and the handler isn't called.
  if (store.Has(KeyOf(id)) && mEndTime == 0) return false;
  Begin(std::move(finished));
  return true;
}

void DeviceTimer::Save(const std::string& id) {
  mId = id;
  if (mIsRunning) Of<Device>().Protected().Set(KeyOf(id), ToIso(mEndTime));
}

void DeviceTimer::DeleteTimer() {
  Of<Device>().Protected().Delete(KeyOf(mId));
}

void DeviceTimer::Begin(std::optional<HandlerOf<>> finished) {
  OnTimerFinishedCallBack = std::move(finished);
  StopRoutines();
  Tick();
}

Routine DeviceTimer::Tick() {
  mIsRunning = true;
  while (!IsClockKnown()) co_await NextFrame();
  while (Now() < mEndTime) {
    // Renewed once a second, so GetRemainingTime can lag behind the clock by about that much.
    mCurrTimeSpan = double(mEndTime - Now()) / 1000;
    co_await Seconds(1);
    while (!IsClockKnown()) co_await NextFrame();
  }
  // First the end, so that whoever hears of it can start anew.
  mIsRunning = false;
  mCurrTimeSpan = 0;
  DeleteTimer();
  if (OnTimerFinishedCallBack) (*OnTimerFinishedCallBack)();
}
