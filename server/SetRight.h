#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

// Moments that lie after now were noted while the clock was ahead, or the clock is behind now. They become
// now, or their player would wait until the clock gets there. `later` keeps the old values until then, so
// that nobody gets something twice; it knows them by their order, which must stay. Answers whether there is
// anything to store.
template <class... Moment>
bool SetRight(int64_t now, std::vector<int64_t>& later, Moment&... moments) {
  later.resize(sizeof...(moments));
  auto kept = later.begin();
  bool hasChanged = false;
  auto setRight = [&](auto& moment) {
    int64_t latest = std::max(*kept, int64_t(moment));
    int64_t right = latest > now ? std::min(int64_t(moment), now) : latest;
    hasChanged |= right != int64_t(moment);
    moment = right;
    *kept++ = latest > now ? latest : 0;
  };
  (setRight(moments), ...);
  return hasChanged;
}
