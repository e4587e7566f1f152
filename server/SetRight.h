#pragma once

#include <algorithm>
#include <cstdint>

// Moments after now were noted while the clock was ahead. They become now, or their player would wait until
// it is as late again. Answers whether there were any.
template <class... Moment>
bool SetRight(int64_t now, Moment&... moments) {
  bool wasAhead = ((moments > Moment(now)) || ...);
  ((moments = std::min(moments, Moment(now))), ...);
  return wasAhead;
}
