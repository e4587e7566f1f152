#pragma once

#include "base/DateTime.h"
#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"
#include "net/RestAPI.h"

struct TimeValue {
  int64_t uts = 0;  // the server's milliseconds
  RECORD(uts)
};

// How far the device's clock is from the server's: learnt whenever the game comes back to the front.
class TimeManagement : public WholeRun<TimeManagement> {
 public:
  enum class Status { SYNCED, WAITING_FOR_TIME_STAMP };
  enum class TimeStandards { UTC, IST };

  static DateTime GetDeviceTime();
  // The server's time, as far as it is known.
  DateTime GetCurrentTime(TimeStandards standard) const;
  Status pCurrStatus() const { return mCurrStatus; }
  void SyncLocalTime(double serverMilliseconds);

  // Told after each answer of the server.
  void RegisterOnSyncWithServerCallBack(HandlerOf<> handler) { OnSyncWithServer += std::move(handler); }
  void UnregisterOnSyncWithServerCallBack(const HandlerOf<>& handler) { OnSyncWithServer -= handler; }

 private:
  void OnFocus(bool focused) override;
  void OnPause(bool paused) override;
  void OnDisable() override { OnSyncWithServer.Clear(); }
  void Request();
  Routine WaitForInternet(double pause);
  void OnTime(const CRestResponse& reply);
  void OnNoTime(const CRestErrorResponse&) { isReqProcessing = false; }

  Event<> OnSyncWithServer;
  double mTimeDiff = 0;  // seconds to add to the device's clock
  Status mCurrStatus = Status::WAITING_FOR_TIME_STAMP;
  bool isReqProcessing = false;
  Routine waitForInternetRoutine;
};
