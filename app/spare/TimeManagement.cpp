/*
 * Keeps the gap between the server's clock and the device's, and adds it whenever the current time
 * is asked for. Coming back to the front sends a request; a usable answer ends in SyncLocalTime,
 * which stores the gap and tells the listeners. An answer without a time starts a routine that
 * waits and asks again.
 */
#include "app/spare/TimeManagement.h"

#include "app/Scenes.h"
#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"

COMPONENT(TimeManagement);

namespace {

constexpr int64_t kIndia = 19'800'000;  // milliseconds ahead of UTC

}  // namespace

DateTime TimeManagement::GetDeviceTime() {
  return DateTime::Utc(TheLoop().UtcMilliseconds());
}

DateTime TimeManagement::GetCurrentTime(TimeStandards standard) const {
  int64_t now = TheLoop().UtcMilliseconds() + int64_t(mTimeDiff * 1000);
  // Indian time is the same moment moved by 5.5 hours and then split as UTC, so AsUtc on that
  // result would be 5.5 hours ahead.
  return DateTime::Utc(now + (standard == TimeStandards::IST ? kIndia : 0));
}

void TimeManagement::SyncLocalTime(double serverMilliseconds) {
  Log::Info("TimeStamp Received:{:.0f}", serverMilliseconds);
  mTimeDiff = (serverMilliseconds - double(TheLoop().UtcMilliseconds())) / 1000;
  mCurrStatus = Status::SYNCED;
  OnSyncWithServer();
}

void TimeManagement::OnFocus(bool focused) {
  if (focused && Of<Scenes>().CurrentNumber() != int(EScene::Splash)) Request();
}

void TimeManagement::OnPause(bool paused) {
  mCurrStatus = Status::WAITING_FOR_TIME_STAMP;
  if (paused) return;
  Request();
  // The old wait ends first, so that two never run side by side.
  waitForInternetRoutine.Stop();
  waitForInternetRoutine = WaitForInternet(0);
}

void TimeManagement::Request() {
  mCurrStatus = Status::WAITING_FOR_TIME_STAMP;
  // One request at a time: both reply handlers must clear this flag, or no further request would
  // go out.
  if (std::exchange(isReqProcessing, true)) return;
  RestAPI::Call(NetworkConstant::utcTime, "GET", EAuthType::None, Handler(this, &TimeManagement::OnTime),
                Handler(this, &TimeManagement::OnNoTime));
}

Routine TimeManagement::WaitForInternet(double pause) {
  Log::Info(" Waiting for internet");
  co_await Seconds(pause);
  co_await Until([] { return InternetReachability::Instance()->IsOnline(); });
  Request();
}

void TimeManagement::OnTime(const CRestResponse& reply) {
  isReqProcessing = false;
  if (reply.Status != 200 && reply.Status != 304) return;
  if (auto time = reply.As<TimeValue>(); time.uts > 0) return SyncLocalTime(double(time.uts));
  constexpr double kPause = 2;  // a server that doesn't know the time isn't asked all the while
  waitForInternetRoutine.Stop();
  waitForInternetRoutine = WaitForInternet(kPause);
}
