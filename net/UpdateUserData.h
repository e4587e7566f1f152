#pragma once

#include "base/Record.h"

// Body of POST "/admin/update_user": what a developer wants to own. Amounts travel as texts.
struct UpdateUserData {
  std::string _userId, coins, gems, bricks, energies;
  RECORD(_userId, coins, gems, bricks, energies)
};
