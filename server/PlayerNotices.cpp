/*
 * Adds a warning to the stored notices and derives reportedStatus from the new count, so the
 * warning that reaches mostWarnings already blocks.
 */
#include "server/PlayerNotices.h"

#include "server/Players.h"

void Warn(Players& players, PlayerAccount player) {
  constexpr int kWarned = 1, kBlocked = 2;  // reportedStatus
  auto notices = players.Load<PlayerNotices>(player.id, PlayerNotices::kept);
  ++notices.warnings;
  players.Store(player.id, PlayerNotices::kept, notices);
  player.profile.reportedStatus = notices.warnings < PlayerNotices::mostWarnings ? kWarned : kBlocked;
  players.Save(player);
}
