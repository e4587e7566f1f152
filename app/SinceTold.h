#pragma once

#include <algorithm>
#include <cstdint>

#include "base/Milliseconds.h"
#include "engine/Engine.h"

// Spans of time that the server has told, counted on from when its answer came. The phone's own clock may be
// wrong, so nobody asks it.
class SinceTold {
 public:
  void Begin() { at = TheLoop().Now(); }
  bool HasBegun() const { return at >= 0; }
  // What is left of so many milliseconds.
  int64_t Left(int64_t told) const {
    return std::max<int64_t>(0, told - int64_t((TheLoop().Now() - at) * 1000));
  }
  int64_t SecondsLeft(int64_t told) const { return Milliseconds::InSeconds(Left(told)); }

 private:
  double at = -1;
};
