/*
 * Cuts granted energy to the room left below maxenergy; the other currencies pass unchanged.
 */
#include "app/Fitting.h"

#include <algorithm>

#include "app/GameConfig.h"

Money Fitting(Money granted) {
  int64_t room = TheConfig().start.maxenergy - Of<Purse>().AtServer().energies;
  // With 95 of 100 at the server, a grant of 10 becomes 5. Above the maximum the room is negative
  // and counts as 0.
  granted.energies = std::min(granted.energies, std::max<int64_t>(0, room));
  return granted;
}
