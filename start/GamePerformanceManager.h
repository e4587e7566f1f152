#pragma once

#include <cstdint>

#include "engine/core/Component.h"

// Where a service that reports how long things take would begin and end its measures. There is none yet.
class GamePerformanceManager : public Component {
 public:
  Routine Initialize() { co_await FrameEnd(); }
  void StopRecordingLoadingEvent(int64_t /*handle*/) {}
  void StopRecordingLoadingGroup(int64_t /*handle*/) {}
};
