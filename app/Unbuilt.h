#pragma once

#include "base/Log.h"

// Stands where another subsystem will be called by this name once it is built: one search finds all that is
// missing.
inline void Unbuilt(const char* name) {
  Log::Info("not built yet: {}", name);
}
