#pragma once

#include <cstdint>

// Spans of time as records and the server's clock count them.
namespace Milliseconds {
inline constexpr int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour,
                         kWeek = 7 * kDay;

// Whole seconds. One that has begun counts until it is over.
constexpr int64_t InSeconds(int64_t milliseconds) {
  return (milliseconds + kSecond - 1) / kSecond;
}
}  // namespace Milliseconds
