#pragma once

#include <optional>
#include <string>

#include "engine/core/Component.h"

// A countdown on the device's clock. Its end is kept under its id, so that it goes on after a restart.
class DeviceTimer : public Component {
 public:
  void StartTimer(double seconds, std::optional<HandlerOf<>> finished, const std::string& id);
  // Goes on with the stored end; one that was never stored has ended, and says so at once.
  bool ResumeTimer(const std::string& id, std::optional<HandlerOf<>> finished);
  void Save(const std::string& id);
  void DeleteTimer();
  bool GetIsTimerRunning() const { return mIsRunning; }
  double GetRemainingTime() const { return mCurrTimeSpan; }  // seconds
  void UnRegisterCallBacks() { OnTimerFinishedCallBack.reset(); }

 protected:
  virtual int64_t Now() const;
  virtual bool IsClockKnown() const { return true; }

 private:
  void Begin(std::optional<HandlerOf<>> finished);
  Routine Tick();

  int64_t mEndTime = 0;  // milliseconds since 1970
  double mCurrTimeSpan = 0;
  std::string mId;
  std::optional<HandlerOf<>> OnTimerFinishedCallBack;
  bool mIsRunning = false;
};
