/*
 * Keeps the last time stamp from the server with the loop time of its arrival, and works out the
 * present server time from the two.
 */
#include "net/TimeSynchronizer.h"

#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"

COMPONENT(TimeSynchronizer);

void TimeSynchronizer::RecordTimeStamp() {
  RestAPI::Call(NetworkConstant::utcTime, "GET", Handler(this, &TimeSynchronizer::OnTime),
                Handler(this, &TimeSynchronizer::OnNoTime));
}

void TimeSynchronizer::OnTime(const CRestResponse& reply) {
  if (reply.Status != 200 && reply.Status != 304) return Log::Info("TimeSync: Time Stamp Rest api failed");
  int64_t stamp = Json::Parse(reply.Data).value_or(Json())["data"]["uts"].Int();
  // A damaged reply or a missing field reads as 0 and leaves the earlier stamp in force.
  if (stamp <= 0) return;
  _serverTimeStamp = stamp;
  arrived = TheLoop().Now();
}

int64_t TimeSynchronizer::CurrentTimeStamp() const {
  if (!_serverTimeStamp) return TheLoop().UtcMilliseconds();
  // With a stamp of 1000000 that arrived at 12.0 s, the result at 14.5 s is 1002500.
  return _serverTimeStamp + int64_t((TheLoop().Now() - arrived) * 1000);
}

DateTime TimeSynchronizer::GetCurrentTime(TimeStandards standard) {
  // 5.5 hours in milliseconds, so 00:00 UTC becomes 05:30.
  constexpr int64_t kIst = 19'800'000;
  return DateTime::Utc(TheLoop().UtcMilliseconds() + (standard == TimeStandards::IST ? kIst : 0));
}
