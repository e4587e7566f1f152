#pragma once

#include "base/Record.h"

class Players;
struct PlayerAccount;

// What a player is still to be told: `players.Load<PlayerNotices>(id, PlayerNotices::kept)`.
struct PlayerNotices {
  static constexpr const char* kept = "notices";
  static constexpr int mostWarnings = 5;  // then the account is blocked

  int warnings = 0;       // after reports by others
  bool refund = false;    // a purchase was given back
  bool cityNews = false;  // the player knew the city before it changed
  int map = -1;           // the version of the cities that the player knows; -1 before the first login
  RECORD(warnings, refund, cityNews, map)
};

// After reports by others; the last warning blocks the account.
void Warn(Players& players, PlayerAccount player);
